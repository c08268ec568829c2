import { isRecord } from '@common/json';

// Every app has its own names for them: "bcc", "extra_recipients", "toEmails", "phone_number".
const recipientWords =
  /\b(?:to|cc|bcc|recipients?|attendees?|invitees?|guests?|participants?|members?|users|channels?|emails?|phone)\b/;
/** "email_body" and "reply_to" name nobody who gets it; "message_recipients" does. */
const otherWords = /^(?!.*\b(?:b?cc|recipients?)\b).*\b(?:from|sender|reply|subject|body|text|html|content|message)\b/;

/** The arguments that say whom a call reaches, also inside other arguments, each under its name in plain words. */
export function recipientsOf(toolArguments: unknown): { name: string; value: unknown }[] {
  if (Array.isArray(toolArguments)) return toolArguments.flatMap(recipientsOf);
  if (!isRecord(toolArguments)) return [];
  return Object.entries(toolArguments).flatMap(([key, value]) => {
    const name = key.replace(/(?<=[a-z])(?=[A-Z])|_/g, ' ').toLowerCase();
    if (!recipientWords.test(name) || otherWords.test(name)) return recipientsOf(value);
    return namesAnyone(value) ? [{ name, value }] : [];
  });
}

function namesAnyone(value: unknown): boolean {
  return Array.isArray(value) ? value.length > 0 : typeof value !== 'boolean' && (value ?? '') !== '';
}
