/*
 * Gives a spark its tools for text and CSV files in the workspace. Paths and contents come from
 * the brain, pass the schemas here, and go on to the workspace helpers, which do the reading and
 * writing. What comes back is turned into a text for the brain and a step that names the file. The
 * tools that write share one result builder, which also flags that files changed.
 */
import { textSchema } from '@main/brain/tools/sharedFields';
import { z } from 'zod';
import { buildCSV, buildCSVRows } from '../workspace/csv';
import { maximumWriteBytes, readWorkspaceFile, writeWorkspaceFile } from '../workspace/workspaceFiles';
import { workspaceRelative } from '../workspace/workspacePaths';
import { listWorkspace } from '../workspace/workspaceTree';
import { type AgentToolResult, defineAgentTool } from './agentTool';

const filePathSchema = textSchema(1, 400).describe(
  'A path relative to your workspace, such as "report.md" or "data/prices.csv".',
);
/**
 * Shared by write_file and append_file. The content has no minimum, so an empty file can be
 * created.
 */
const writeSchema = z.object({ path: filePathSchema, content: z.string().max(maximumWriteBytes) });
/**
 * Null is accepted so that a row can leave a cell without a value and still keep its columns in
 * order.
 */
const cellSchema = z.union([z.string(), z.number(), z.boolean(), z.null()]);

/**
 * Setting didChangeFiles here keeps the writing tools alike; read_file and list_files build their
 * own results and leave it unset.
 */
function fileWritten(filePath: string, stepTitle: string, text: string): AgentToolResult {
  return { text, stepTitle, stepKind: 'file', stepDetail: filePath, didChangeFiles: true };
}

export const fileTools = [
  defineAgentTool({
    name: 'write_file',
    description: 'Create or overwrite a text file in your workspace: a report, notes, code, JSON.',
    inputSchema: writeSchema,
    permission: 'workspaceFiles',
    async run({ workspacePath }, { path, content }) {
      const filePath = await writeWorkspaceFile(workspacePath, path, content, 'write');
      // The name is derived from the path that the writer returned, not from the one asked for, so
      // the brain is told where the text really went.
      const name = workspaceRelative(workspacePath, filePath);
      return fileWritten(filePath, `Wrote ${name}`, `Wrote ${name} (${content.length} characters).`);
    },
  }),
  defineAgentTool({
    name: 'append_file',
    description:
      'Append text to the end of a workspace file, which is created when needed. For building a long file in parts.',
    inputSchema: writeSchema,
    permission: 'workspaceFiles',
    async run({ workspacePath }, { path, content }) {
      const filePath = await writeWorkspaceFile(workspacePath, path, content, 'append');
      const name = workspaceRelative(workspacePath, filePath);
      return fileWritten(filePath, `Added to ${name}`, `Appended ${content.length} characters to ${name}.`);
    },
  }),
  defineAgentTool({
    name: 'read_file',
    description: 'Read a text file of your workspace, up to 200 KB of it.',
    inputSchema: z.object({ path: filePathSchema }),
    permission: 'workspaceFiles',
    async run({ workspacePath }, { path }) {
      const { text, isTruncated, filePath } = await readWorkspaceFile(workspacePath, path);
      // A blank answer would tell the brain nothing, so an empty file is named as such. The
      // truncation mark goes on its own line after the text.
      return {
        text: isTruncated ? `${text}\n… (truncated at 200 KB)` : text || '(empty file)',
        stepTitle: `Read ${workspaceRelative(workspacePath, filePath)}`,
        stepKind: 'file',
        stepDetail: filePath,
      };
    },
  }),
  defineAgentTool({
    name: 'list_files',
    description: 'List the files of your workspace, or those of one folder in it.',
    inputSchema: z.object({ path: z.string().max(400).optional().describe('A folder. Leave out for everything.') }),
    permission: 'workspaceFiles',
    async run({ workspacePath }, { path }) {
      // An empty path becomes undefined, so that "" lists the whole workspace just as leaving the
      // path out does.
      const listing = await listWorkspace(workspacePath, path || undefined);
      return { text: listing, stepTitle: 'Listed workspace files', stepKind: 'file', stepDetail: listing };
    },
  }),
  defineAgentTool({
    name: 'write_csv',
    description:
      'Write a CSV file that spreadsheet apps open, from column headers and rows of cells in the same order. Quoting and escaping are done for you.',
    inputSchema: z.object({
      path: filePathSchema,
      headers: z.array(z.string().max(200)).min(1).max(100),
      rows: z.array(z.array(cellSchema)).max(5000),
      mode: z
        .enum(['write', 'append'])
        .optional()
        .describe('"append" adds the rows to an existing CSV without repeating the header.'),
    }),
    permission: 'workspaceFiles',
    async run({ workspacePath }, { path, headers, rows, mode = 'write' }) {
      const isAppending = mode === 'append';
      // Appended rows come without the header line, but the headers are still required: their
      // number is handed on with the rows.
      const content = isAppending ? buildCSVRows(headers.length, rows) : buildCSV(headers, rows);
      // "prices" becomes "prices.csv" and "prices.txt" becomes "prices.txt.csv", so spreadsheet
      // apps recognise the file.
      const csvPath = path.endsWith('.csv') ? path : `${path}.csv`;
      const filePath = await writeWorkspaceFile(workspacePath, csvPath, content, mode);
      const name = workspaceRelative(workspacePath, filePath);
      // The counts leave out the header line: 2 headers with 3 rows are reported as 3 row(s) × 2
      // column(s).
      return fileWritten(
        filePath,
        `${isAppending ? 'Added rows to' : 'Wrote'} ${name} (${rows.length} rows)`,
        `${isAppending ? 'Appended' : 'Wrote'} ${rows.length} row(s) × ${headers.length} column(s) to ${name}.`,
      );
    },
  }),
];
