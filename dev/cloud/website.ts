/*
 * Serves a few fixed pages, one route for each entry of `pages`, so a new entry is all that
 * another page needs.
 */
import { html } from 'hono/html';
import type { RouteGroup } from './frame/routeGroup';
import { websitePage } from './frame/websitePage';

const pages = {
  '/': ['Pavu', 'There is nothing to download here: you are running Pavu from its source.'],
  '/account': ['Your account', 'This account exists only on this computer, and has nothing to manage.'],
  '/sign-up': ['No sign-up needed', 'Go back to Pavu and choose to sign in.'],
} as const;

export const websiteRoutes: RouteGroup = ({ website }) => {
  for (const [path, [title, text]] of Object.entries(pages)) {
    // The `html` template escapes `text`, so markup in an entry would show as plain characters.
    website.get(path, (context) => context.html(websitePage(title, html`<p>${text}</p>`)));
  }
};
