import { basename } from 'node:path';
import type { Plugin } from 'vite';

type Policy = Record<string, string[]>;

/** A page loads its own files. Everything else, pictures too, comes to it through the bridge. */
const everyPage: Policy = {
  'default-src': ["'self'"],
  'script-src': ["'self'"],
  'style-src': ["'self'", "'unsafe-inline'"],
  'img-src': ["'self'", 'data:', 'blob:'],
  'font-src': ["'self'", 'data:'],
  'media-src': ["'self'", 'data:', 'blob:'],
  'connect-src': ["'self'", 'data:', 'blob:'],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  'form-action': ["'none'"],
};

/** The on-device models run as WebAssembly, and their weights come from the model hub and its mirrors. */
const audioPage: Policy = { 'script-src': ["'wasm-unsafe-eval'", 'blob:'], 'connect-src': ['https:'] };

const developmentServer: Policy = { 'script-src': ["'unsafe-inline'"], 'connect-src': ['ws:'] };

export function contentPolicy(): Plugin {
  return {
    name: 'content-policy',
    transformIndexHtml(_html, { filename, server }) {
      const policies = [
        everyPage,
        basename(filename) === 'audio.html' ? audioPage : {},
        server ? developmentServer : {},
      ];
      const content = Object.keys(everyPage)
        .map((directive) => [directive, ...policies.flatMap((policy) => policy[directive] ?? [])].join(' '))
        .join('; ');
      return [{ tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content }, injectTo: 'head-prepend' }];
    },
  };
}
