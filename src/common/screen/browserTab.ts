/** The page in a browser's front window. */
export interface BrowserTab {
  url: string;
  title: string | null;
}
