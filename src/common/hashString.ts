/** The unsigned 32-bit FNV-1a hash of a text's UTF-16 units. Each salt gives a text another one. */
export function fnv1a(text: string, salt = 0): number {
  let hash = 0x811c9dc5 ^ salt;
  for (let index = 0; index < text.length; index++) hash = Math.imul(hash ^ text.charCodeAt(index), 0x01000193);
  return hash >>> 0;
}

/** An unsigned 32-bit hash: FNV-1a, then MurmurHash3's finaliser to spread similar texts apart. */
export function hashString(text: string): number {
  let hash = fnv1a(text);
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return (hash ^ (hash >>> 16)) >>> 0;
}
