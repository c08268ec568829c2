/**
 * Font stacks for handwriting and captions, each ending in a generic family.
 */
export const handFontFamily = "'Excalifont', 'Segoe Print', 'Bradley Hand', 'Comic Sans MS', cursive";
export const captionFontFamily =
  "-apple-system, BlinkMacSystemFont, 'SF Pro Text', 'Helvetica Neue', system-ui, sans-serif";
