import { absentUnless, textIfAny } from '@common/fieldSchemas';
import type { AgentTimelineContent } from '@common/sparks/agentDetail';
import { truncate } from '@common/text';
import type { ContentBlock } from '@main/brain/messages';
import { z } from 'zod';
import { inWords } from '../tools/agentTool';

const maximumNameLength = 60;
const maximumListedResults = 10;

export type StepContent = Extract<AgentTimelineContent, { kind: 'step' }>;
type StepText = Pick<StepContent, 'title' | 'detail'>;

const inputSchema = z.object({ query: textIfAny, url: textIfAny });
const failureSchema = z.object({ error_code: z.string() });
const searchResultsSchema = z.array(z.object({ title: textIfAny, url: textIfAny }).catch({}));
const pageSchema = z.object({ url: textIfAny, content: absentUnless(z.object({ title: textIfAny })) }).catch({});

/** The searches and fetches that the brain's service ran within one response, as steps of the chat. */
export function serverToolSteps(content: readonly ContentBlock[]): StepContent[] {
  return content.flatMap((block): StepContent[] => {
    if (block.type !== 'server_tool_use' || (block.name !== 'web_search' && block.name !== 'web_fetch')) return [];
    const { query = '', url } = inputSchema.parse(block.input);
    const isSearch = block.name === 'web_search';
    const result = resultOf(block.id, content);
    const step = { kind: 'step', stepKind: block.name, exitCode: null } as const;

    const failure = failureSchema.safeParse(result).data;
    if (!failure) return [{ ...step, state: 'ok', ...(isSearch ? searchText(query, result) : fetchText(url, result)) }];
    const title = `${isSearch ? 'Search' : 'Fetch'} failed (${inWords(failure.error_code)})`;
    return [{ ...step, state: 'error', title, detail: (isSearch ? query : url) || null }];
  });
}

function resultOf(toolUseId: string, content: readonly ContentBlock[]): unknown {
  for (const block of content) {
    const isResult = block.type === 'web_search_tool_result' || block.type === 'web_fetch_tool_result';
    if (isResult && block.tool_use_id === toolUseId) return block.content;
  }
  return undefined;
}

function searchText(query: string, result: unknown): StepText {
  const title = `Searched "${truncate(query, maximumNameLength)}"`;
  const results = searchResultsSchema.safeParse(result).data;
  if (!results) return { title, detail: null };
  const listed = results.slice(0, maximumListedResults).map((hit) => `${hit.title || 'Untitled'}\n${hit.url ?? ''}`);
  return { title: `${title} · ${results.length} results`, detail: listed.join('\n\n') };
}

function fetchText(askedUrl: string | undefined, result: unknown): StepText {
  const page = pageSchema.parse(result);
  const url = askedUrl || page.url || null;
  const site = url && (URL.parse(url)?.hostname.replace(/^www\./, '') ?? url);
  return { title: `Read ${truncate(page.content?.title || site || 'a page', maximumNameLength)}`, detail: url };
}
