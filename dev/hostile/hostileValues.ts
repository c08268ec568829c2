/** Any element that markup from outside has become carries this attribute. */
export const markupMark = 'data-hostile';

export const markup = [
  `<img ${markupMark} src=x onerror="throw new Error('markup ran')">`,
  `<script ${markupMark}>throw new Error('markup ran')</script>`,
  "[a link](javascript:throw(new%20Error('markup%20ran'))) **bold",
].join(' ');

/** Longer than any limit that Pavu sets, half of it without a place to break. */
export const hugeText = `${'long '.repeat(2500)}${'x'.repeat(12_500)}`;
export const pathTrick = '../../../../../../../../etc/passwd';

const hostileTexts = [
  '',
  hugeText,
  markup,
  pathTrick,
  '..',
  '__proto__',
  'constructor',
  'file:///etc/passwd',
  '\0\ud83d%zz?#\'"; --(*[',
];

export const hostileValues: unknown[] = [
  ...hostileTexts,
  undefined,
  null,
  true,
  -1,
  0.5,
  Number.NaN,
  Number.MAX_VALUE,
  [],
  [null, markup],
  {},
  { toString: null, valueOf: null, length: 1e9 },
  // Only parsing makes `__proto__` a key of its own.
  JSON.parse('{ "__proto__": { "isPolluted": true }, "constructor": { "prototype": { "isPolluted": true } } }'),
  new Uint8Array(3),
];
