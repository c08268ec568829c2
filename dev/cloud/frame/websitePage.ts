/*
 * Renders a complete HTML document, with its styles inline, around a title and a ready-made
 * fragment. The title appears twice, as the document title and as the heading.
 */
import { html } from 'hono/html';

/** The plain page that stands in for any page of Pavu's website. */
export function websitePage(title: string, content: ReturnType<typeof html>) {
  // Hono's `html` escapes a plain string such as the title, but inserts `content` as markup
  // because that was itself built with `html`.
  return html`<!doctype html>
    <html lang="en">
      <meta charset="utf-8" />
      <title>${title}</title>
      <style>
        body { margin: 0; min-height: 100vh; display: grid; place-content: center; gap: 12px; text-align: center;
               background: #07080f; color: #f2f3f8; font: 15px/1.5 system-ui, sans-serif; }
        h1, p { margin: 0; }
        p, small { max-width: 420px; color: #9aa0b4; }
        form { display: grid; gap: 10px; margin: 12px 0; }
        button { padding: 12px 28px; border: 0; border-radius: 14px; background: #5b7cff; color: white; font: inherit;
                 font-weight: 600; cursor: pointer; }
        button.quiet { background: none; color: #9aa0b4; }
      </style>
      <h1>${title}</h1>
      ${content}
      <small>This is a stand-in for Pavu Cloud, running on this computer.</small>
    </html>`;
}
