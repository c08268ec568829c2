const maximumBeatCharacters = 40_000;
const maximumOfferedNames = 40;

/** These get the brain a clear message. They are no defence: `x['constructor']` passes, and finds nothing. */
const forbiddenPattern =
  /\b(?:require|process|globalThis|constructor|__proto__|prototype|Function|eval|import|WebAssembly|Atomics|SharedArrayBuffer|Reflect|Proxy|__drain|defineProperty|setPrototypeOf)\b/;
/** What is never closed runs to the end of its line or of the code, which keeps the search linear. */
const commentOrTextPattern =
  /\/\/.*|\/\*[\s\S]*?(?:\*\/|$)|'(?:\\.|[^'\\\n])*'?|"(?:\\.|[^"\\\n])*"?|`(?:\\[\s\S]|[^`\\])*`?/g;
const declarationPattern = /^[ \t]*(?:const|let|var)\s+(?:([\w$]+)|\[([^\]=]{0,2000})\])\s*=/gm;
const namePattern = /^[A-Za-z_$][\w$]{0,30}$/;

/** Why the code may not run, or null. */
export function refusalOf(code: string): string | null {
  const [word] = forbiddenPattern.exec(codeOnly(code)) ?? [];
  if (word) return `it used ${word}, which drawing programs can't`;
  return code.length > maximumBeatCharacters ? 'the beat was too long' : null;
}

function codeOnly(code: string): string {
  return code.replace(commentOrTextPattern, (match) => (match.startsWith('/') ? ' ' : '""'));
}

/** The names that lines of the code declare, whether or not they turn out to be at the top level. */
export function declaredNames(code: string): string[] {
  const names = [...code.matchAll(declarationPattern)]
    .flatMap(([, name, list = '']) => name ?? list.split(','))
    .map((name) => name.trim())
    .filter((name) => namePattern.test(name) && !forbiddenPattern.test(name));
  return [...new Set(names)].slice(0, maximumOfferedNames);
}
