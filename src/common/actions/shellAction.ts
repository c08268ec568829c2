/*
 * Checks app-wide requests, which are bare commands except for `openWebPage` and `openLink`. Those
 * two carry a string whose content this schema does not examine.
 */
import { z } from 'zod';
import { action } from './action';

/** Windows, links, updates and the account. */
export const shellActionSchema = z.discriminatedUnion('type', [
  action('openOnboarding'),
  action('closeOnboarding'),
  action('openMemoryWindow'),
  action('relaunchApp'),
  action('quit'),
  action('openWebPage', { page: z.string() }),
  action('openLink', { url: z.string() }),
  action('refreshCloudConfig'),
  action('restartToUpdate'),
  action('checkForUpdates'),
  action('signIn'),
  action('cancelSignIn'),
  action('signOut'),
]);
export type ShellAction = z.infer<typeof shellActionSchema>;
