/** A module with all that it imports, bundled to the text of one expression. */
declare module '*?script' {
  const source: string;
  export default source;
}
