import { capitalize } from '@common/text';
import type { AgentRecord } from '../store/agentRecord';

const minimumRoleLength = 3;
const maximumRoleLength = 28;
const examinedTaskLength = 600;

const ornament = /[\p{Extended_Pictographic}\p{Emoji_Modifier}'"‘’“”.!?:;,()[\]{}]|\u{FE0F}|\u{200D}/gu;
const leadingArticle = /^\s*(?:the|an?|my|your)\s+/i;

/** In order: the first that matches gives the role. */
const roleRules: [pattern: RegExp, role: string][] = [
  [/\b(?:influencer|creator|youtuber|tiktoker|streamer)s?\b/i, 'Influencer scout'],
  [/\b(?:prices?|pricing|plans?\s+and\s+features|cost comparison)\b/i, 'Pricing analyst'],
  [/\bcompetitor|competitive\b/i, 'Competitor analyst'],
  [/\b(?:extension|plugin|add-?on)s?\b/i, 'Extension curator'],
  [/\b(?:flights?|trip|travel|hotels?|itinerary|vacation|holiday)\b/i, 'Trip planner'],
  [/\b(?:inbox|emails?|newsletters?)\b/i, 'Inbox sorter'],
  [/\b(?:scrape|scraping|crawl)\b/i, 'Data collector'],
  [/\b(?:summari[sz]e|summary|deck|tl;?dr|digest)\b/i, 'Summarizer'],
  [/\b(?:build|code|script|website|prototype|debug|fix|refactor)\b/i, 'Builder'],
  [/\b(?:podcast|guests?|speakers?)\b/i, 'Talent scout'],
  [/\b(?:reading|books?|articles?|papers?)\b/i, 'Reading curator'],
  [/\b(?:checklist|deadlines?|tax|taxes|organi[sz]e|plan)\b/i, 'Organizer'],
  [/\b(?:costs?|budget|spend|billing)\b/i, 'Cost analyst'],
  [/\b(?:best|buy|under \$?\d+|(?:review|product|grinder|desk|laptop|headphone)s?)\b/i, 'Shopping scout'],
  [/\b(?:jobs?|candidates?|hiring|recruit)\b/i, 'Recruiter'],
  [/\b(?:lead|prospect|customer)s?\b/i, 'Lead finder'],
  [/\b(?:write|rewrite|draft|copy|blog|post)\b/i, 'Writer'],
  [/\b(?:research|find|look into|compare|list)\b/i, 'Researcher'],
];

/** A role that a brain gave, as a job title in sentence case; null when nothing usable is left of it. */
export function normalizeSparkRole(text: string | null | undefined): string | null {
  const words = (text ?? '').replace(ornament, ' ').replace(leadingArticle, '').trim().split(/\s+/).slice(0, 3);
  const kept = words.join(' ').length > maximumRoleLength ? words.slice(0, 2) : words;
  const isTitleCase = words.every((word) => /^\p{Lu}/u.test(word));
  const role = kept
    .map((word, index) => (isTitleCase && index > 0 && /^\p{Lu}\p{Ll}+$/u.test(word) ? word.toLowerCase() : word))
    .join(' ');
  return role.length < minimumRoleLength || role.length > maximumRoleLength ? null : capitalize(role);
}

/** Every spark has a role to show: its own, or until then one guessed from its words. */
export function roleForRecord({ role, title, task }: Pick<AgentRecord, 'role' | 'title' | 'task'>): string {
  return role ?? deriveSparkRole(title, task);
}

function deriveSparkRole(title: string, task: string): string {
  const text = `${title} ${task.slice(0, examinedTaskLength)}`;
  if (/\b(?:write|rewrite|draft)\b/i.test(text) && /\b(?:email|newsletter)s?\b/i.test(text)) return 'Email writer';
  return roleRules.find(([pattern]) => pattern.test(text))?.[1] ?? 'Helper';
}
