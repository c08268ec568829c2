/*
 * Encrypts and decrypts short texts with AES-256-GCM. The key is read from its file for each call,
 * and created there when first needed.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Secrets } from '../api/app';

const algorithm = 'aes-256-gcm';
const keyBytes = 32;
const nonceBytes = 12;
const tagBytes = 16;

/** Encrypts with a key kept in a file that only the user can read, in the place of the system's key store. */
export function keyFileSecrets(keyFile: () => string): Secrets {
  function key(): Buffer {
    const path = keyFile();
    const stored = existsSync(path) ? readFileSync(path) : null;
    // A missing file, or one of another length, is replaced by a new key, which cannot open
    // earlier secrets.
    if (stored?.length === keyBytes) return stored;
    const fresh = randomBytes(keyBytes);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, fresh, { mode: 0o600 });
    return fresh;
  }

  return {
    isAvailable: async () => true,
    async encrypt(text) {
      const nonce = randomBytes(nonceBytes);
      const cipher = createCipheriv(algorithm, key(), nonce);
      // Nonce, ciphertext, tag: a text of 10 UTF-8 bytes gives 12 + 10 + 16 = 38. `decrypt` cuts
      // at the same places.
      return Buffer.concat([nonce, cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()]);
    },
    async decrypt(encrypted) {
      const decipher = createDecipheriv(algorithm, key(), encrypted.subarray(0, nonceBytes), {
        authTagLength: tagBytes,
      });
      decipher.setAuthTag(encrypted.subarray(-tagBytes));
      // `final` throws if the tag does not match, as with another key or altered bytes.
      return Buffer.concat([decipher.update(encrypted.subarray(nonceBytes, -tagBytes)), decipher.final()]).toString();
    },
  };
}
