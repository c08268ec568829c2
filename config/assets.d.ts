/** Prompts, shaders and scripts are files of their own, bundled as text. */
declare module '*?raw' {
  const text: string;
  export default text;
}
