/** The apps that Pavu can be connected to, in the order in which they are shown. */
export const integrationCatalog = [
  {
    id: 'gmail',
    name: 'Gmail',
    description: 'Search and read mail, draft replies, and send when you ask.',
    initials: 'M',
  },
  {
    id: 'google-calendar',
    name: 'Google Calendar',
    description: 'See your day, find free time, and create or move events.',
    initials: '31',
  },
  {
    id: 'slack',
    name: 'Slack',
    description: 'Search and catch up on channels and threads, and send messages as you.',
    initials: '#',
  },
  {
    id: 'whatsapp',
    name: 'WhatsApp Business',
    description: 'Send and read messages from your WhatsApp Business number.',
    initials: 'W',
  },
  {
    id: 'instagram',
    name: 'Instagram',
    description: 'Post, read and reply to comments, and check insights on a Business or Creator account.',
    initials: 'Ig',
  },
  {
    id: 'notion',
    name: 'Notion',
    description: 'Search pages and databases, read them, and create or add to pages.',
    initials: 'N',
  },
  {
    id: 'google-drive',
    name: 'Google Drive',
    description: 'Find, read, upload and organize files in your Drive.',
    initials: 'D',
  },
  { id: 'google-docs', name: 'Google Docs', description: 'Create, read and edit documents.', initials: 'Do' },
  {
    id: 'google-sheets',
    name: 'Google Sheets',
    description: 'Read and update spreadsheets, and add rows.',
    initials: 'Sh',
  },
  {
    id: 'linear',
    name: 'Linear',
    description: 'Search, create and update issues, and comment on them.',
    initials: 'L',
  },
  {
    id: 'github',
    name: 'GitHub',
    description: 'Issues, pull requests and reviews; open issues and comment.',
    initials: 'GH',
  },
  {
    id: 'outlook',
    name: 'Outlook',
    description: 'Microsoft 365 mail and calendar: search, read, draft, send and schedule.',
    initials: 'O',
  },
  {
    id: 'google-meet',
    name: 'Google Meet',
    description: 'Your meetings and their transcripts, for summaries and follow-ups.',
    initials: 'Me',
  },
  {
    id: 'zoom',
    name: 'Zoom',
    description: 'Upcoming meetings, new meeting links, recordings and transcripts.',
    initials: 'Z',
  },
] as const;

/**
 * Derived from the `as const` list above, so an app added there joins these types without a second
 * edit.
 */
export type IntegrationEntry = (typeof integrationCatalog)[number];
/**
 * A union of the literal ids, not plain `string`. It would widen to `string` if the catalogue lost
 * its `as const`.
 */
export type IntegrationId = IntegrationEntry['id'];

/**
 * Keeps the catalogue's order. The empty integrations state is built from this list, so a new app
 * gets a status there as well.
 */
export const integrationIds: readonly IntegrationId[] = integrationCatalog.map(({ id }) => id);

/**
 * Narrows a value of unknown type to a catalogue id. The comparison is strict, so "Gmail", null or
 * a number gives false, while "gmail" gives true.
 */
export function isIntegrationId(value: unknown): value is IntegrationId {
  // `some` accepts an unknown value on the right of `===`, whereas `includes` on this typed list
  // would take only an `IntegrationId`.
  return integrationIds.some((id) => id === value);
}

/** The app's name, or the id itself for an app outside the catalogue. */
export function integrationName(id: string): string {
  // "google-docs" gives "Google Docs". An id that matches no entry makes `find` return undefined,
  // and the fallback then hands back the id unchanged, so callers get a text to show either way.
  return integrationCatalog.find((app) => app.id === id)?.name ?? id;
}
