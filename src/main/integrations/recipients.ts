import { isRecord } from '@common/json';

// Every app has its own names for them: "bcc", "extra_recipients", "toEmails", "phone_number".
const recipientWords =
  /\b(?:to|cc|bcc|recipients?|attendees?|invitees?|guests?|participants?|members?|users|channels?|emails?|phone)\b/;
const senderWords = /\b(?:from|sender|reply)\b/;
const wordingWords = /\b(?:subject|title|summary|body|text|html|content|message|caption|comment|description)\b/;
/** Opens with "kim@…" or "Kim <kim@…", which prose that only mentions an address does not. */
const addressList = /^\s*(?:[^@<\n]{0,80}<)?[^\s@]+@[^\s@]/;

/** The arguments that say whom a call reaches, also inside other arguments, each under its name in plain words. */
export function recipientsOf(toolArguments: unknown): { name: string; value: unknown }[] {
  if (Array.isArray(toolArguments)) return toolArguments.flatMap(recipientsOf);
  if (!isRecord(toolArguments)) return [];
  return Object.entries(toolArguments).flatMap(([key, value]) => {
    const name = key.replace(/(?<=[a-z])(?=[A-Z])|_/g, ' ').toLowerCase();
    if (!holdsRecipients(name, value)) return recipientsOf(value);
    return namesAnyone(value) ? [{ name, value }] : [];
  });
}

/** "message_recipients" and "text_to" do, "reply_to" and "email_body" do not. Under any other name an address tells. */
function holdsRecipients(name: string, value: unknown): boolean {
  if (/\b(?:b?cc|recipients?)\b/.test(name)) return true;
  if (senderWords.test(name)) return false;
  if (wordingWords.test(name)) return name.endsWith(' to');
  return recipientWords.test(name) || [value].flat().some((item) => typeof item === 'string' && addressList.test(item));
}

function namesAnyone(value: unknown): boolean {
  return Array.isArray(value) ? value.length > 0 : typeof value !== 'boolean' && (value ?? '') !== '';
}
