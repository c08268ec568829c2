/*
 * Turns the result blocks of web searches and fetches into finished steps for the chat. Each
 * result is matched by id with the call that asked for it, then read as a failure or as a list of
 * hits or a page. The schemas are lenient, so content of an unexpected shape gives a plainer step
 * and not an error.
 */
import { absentUnless, textIfAny } from '@common/fieldSchemas';
import type { AgentTimelineContent } from '@common/sparks/agentDetail';
import { truncate } from '@common/text';
import type { ContentBlock, ConversationMessage } from '@main/brain/messages';
import { z } from 'zod';
import { inWords } from '../tools/agentTool';

const maximumNameLength = 60;
const maximumListedResults = 10;

export type StepContent = Extract<AgentTimelineContent, { kind: 'step' }>;
type StepText = Pick<StepContent, 'title' | 'detail'>;

/**
 * The catch also covers a call that was not found: its input is undefined, which parses to an
 * object without fields.
 */
const inputSchema = z.object({ query: textIfAny, url: textIfAny }).catch({});
const failureSchema = z.object({ error_code: z.string() });
/**
 * The catch sits on the single hit, so one odd entry becomes "Untitled" and the rest of the list
 * survives.
 */
const searchResultsSchema = z.array(z.object({ title: textIfAny, url: textIfAny }).catch({}));
const pageSchema = z.object({ url: textIfAny, content: absentUnless(z.object({ title: textIfAny })) }).catch({});

/**
 * The searches and fetches whose results one response brings, as steps of the chat. Their calls can lie in an earlier
 * response, when the brain's service paused or waited for Pavu's tools.
 */
export function serverToolSteps(
  content: readonly ContentBlock[],
  conversation: readonly ConversationMessage[],
): StepContent[] {
  const calls = conversation.flatMap((message) => message.content.filter((block) => block.type === 'server_tool_use'));
  return content.flatMap((block): StepContent[] => {
    if (block.type !== 'web_search_tool_result' && block.type !== 'web_fetch_tool_result') return [];
    const { query = '', url } = inputSchema.parse(calls.findLast(({ id }) => id === block.tool_use_id)?.input);
    const isSearch = block.type === 'web_search_tool_result';
    const result = block.content;
    const step = { kind: 'step', stepKind: isSearch ? 'web_search' : 'web_fetch', exitCode: null } as const;

    // Only content with a text error_code fits this schema. Anything else leaves data undefined
    // and counts as a success.
    const failure = failureSchema.safeParse(result).data;
    if (!failure) return [{ ...step, state: 'ok', ...(isSearch ? searchText(query, result) : fetchText(url, result)) }];
    const title = `${isSearch ? 'Search' : 'Fetch'} failed (${inWords(failure.error_code)})`;
    return [{ ...step, state: 'error', title, detail: (isSearch ? query : url) || null }];
  });
}

function searchText(query: string, result: unknown): StepText {
  const title = `Searched "${truncate(query, maximumNameLength)}"`;
  const results = searchResultsSchema.safeParse(result).data;
  if (!results) return { title, detail: null };
  // The title counts all hits but the detail lists ten at most: 14 hits give "14 results" above
  // ten entries.
  const listed = results.slice(0, maximumListedResults).map((hit) => `${hit.title || 'Untitled'}\n${hit.url ?? ''}`);
  return { title: `${title} · ${results.length} results`, detail: listed.join('\n\n') };
}

function fetchText(askedUrl: string | undefined, result: unknown): StepText {
  const page = pageSchema.parse(result);
  const url = askedUrl || page.url || null;
  // URL.parse gives null for text that is no URL, and then the text itself serves as the site. The
  // site is shown only when the page has no title.
  const site = url && (URL.parse(url)?.hostname.replace(/^www\./, '') ?? url);
  return { title: `Read ${truncate(page.content?.title || site || 'a page', maximumNameLength)}`, detail: url };
}
