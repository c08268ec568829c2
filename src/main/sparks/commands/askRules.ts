import { staysInsideWorkspace } from './commandPaths';
import { spellsOutTargets } from './commandTargets';

interface AskRule {
  /** Completes "Not run: this command …". */
  reason: string;
  patterns: RegExp[];
  /** Waived when the command spells out its targets, and every path that it names stays inside the workspace. */
  isAboutFiles?: true;
}

const { raw } = String;

const commandStarts = [
  // After a blank or a separator, in a block or a substitution, and as `\rm`.
  raw`(?:^|[\s;&|({\x60])\\?`,
  // As `/bin/rm`.
  'bin/',
  // As `"rm"`, where a quoted word cannot be an argument.
  raw`(?:^|[;&|\n])\s*["']`,
  // In a text that another shell is given to run.
  raw`(?:-\w*c|/c|-Command|eval|do shell script)\s+\\?["']`,
  raw`system\(\\?["']`,
];
const commandStart = `(?<=${commandStarts.join('|')})`;
const commandEnd = raw`\b(?:\.exe)?["']?`;
const lineContinuation = /\\\r?\n|(?<=\s)`\r?\n/g;

function anywhere(source: string): RegExp {
  return new RegExp(source, 'i');
}

/** One of `names` as a whole command word, followed by `rest`. */
function command(names: string, rest = ''): RegExp {
  return anywhere(raw`${commandStart}(?:${names})${commandEnd}${rest}`);
}

function tells(apps: string, rest: string): RegExp {
  return anywhere(raw`tell\s+app(?:lication)?\s+\W*(?:${apps})\b[\s\S]*\b(?:${rest})\b`);
}

const shell = raw`(?:\S*bin/)?(?:sh|bash|zsh|iex|Invoke-Expression)`;
const download = raw`\b(?:curl|wget|iwr|Invoke-WebRequest|irm|Invoke-RestMethod)\b`;
/** With its own options, which stand before the subcommand. */
const git = raw`\bgit(?:\s+-C\s+(?:"[^"]*"|'[^']*'|[^\s"']\S*))*\s+`;
const registryHive = raw`.*\bHK(?:LM|CU|CR|U|CC)\b`;

/**
 * In order: the first that applies gives the reason. The rules read a command's words, so they stop a careless or
 * misled brain from doing the usual kinds of harm. They cannot see what a script does.
 */
const askRules: AskRule[] = [
  {
    reason: 'deletes files',
    isAboutFiles: true,
    patterns: [command('rm|rmdir|unlink|shred|trash', raw`(?:[\s;&|)<]|$)`), command('find', raw`.*\s-delete\b`)],
  },
  {
    reason: 'deletes files',
    isAboutFiles: true,
    patterns: [command('Remove-Item|ri|del|erase|rd|Clear-Content')],
  },
  {
    reason: 'deletes files',
    isAboutFiles: true,
    patterns: [anywhere(raw`SendToRecycleBin|Delete(?:File|Directory)\(`)],
  },
  {
    reason: 'deletes files',
    patterns: [
      // Made into a script for a shell, as by `sed 's/^/rm /' list | sh`.
      anywhere(raw`["'/|#]rm\s.*\|\s*${shell}\b`),
      command('Clear-RecycleBin'),
      tells('Finder', raw`delete|move\b.*\bto\s+(?:the\s+)?trash`),
    ],
  },
  {
    reason: 'empties or overwrites files in bulk',
    isAboutFiles: true,
    patterns: [command('mv|cp', raw`\s+(?:-[a-z]*f|--force)`)],
  },
  {
    reason: 'overwrites files',
    isAboutFiles: true,
    patterns: [command('Move-Item|Copy-Item|mi|cpi|mv|cp|copy|move|xcopy', raw`.*\s-Force`)],
  },
  {
    reason: 'mirrors a folder, deleting what is not in the source',
    isAboutFiles: true,
    patterns: [anywhere(raw`\brobocopy\b.*/(?:MIR|PURGE)\b`)],
  },
  {
    reason: 'compresses or archives their files away',
    isAboutFiles: true,
    patterns: [command('Compress-Archive|tar', raw`.*\s(?:--remove-files|-Force)`)],
  },
  {
    reason: 'runs as administrator',
    patterns: [command('sudo|su|doas|runas'), anywhere(raw`Start-Process\b.*-Verb\s+["']?RunAs`)],
  },
  {
    reason: 'changes system settings',
    patterns: [
      command(raw`launchctl|defaults\s+write|crontab|chown|chmod\s+-R\w*|diskutil|mkfs`),
      command('bcdedit|diskpart|schtasks|netsh|icacls|takeown|wmic'),
      command('sc', raw`\s+(?:config|delete|stop)\b`),
      command('Set-Service|Stop-Service|Set-ExecutionPolicy'),
      command('dd', raw`\s`),
      command('format', raw`\s+[a-z]:`),
    ],
  },
  {
    reason: 'changes the registry',
    patterns: [
      command('reg', raw`\s+(?:add|delete|import)\b`),
      command('(?:Set|New|Remove)-ItemProperty|Remove-Item', registryHive),
    ],
  },
  {
    reason: 'stops programs or the computer',
    patterns: [
      command('kill|killall|pkill|taskkill|Stop-Process|shutdown|reboot|halt|Restart-Computer|Stop-Computer|logoff'),
    ],
  },
  {
    reason: 'uninstalls software',
    patterns: [
      command('winget|choco|scoop|brew|apt|apt-get|pip|pip3|npm|yarn|pnpm', raw`\s+(?:uninstall|remove|rm|purge)\b`),
      anywhere('Uninstall-(?:Package|Module)'),
    ],
  },
  {
    reason: 'runs code downloaded from the internet',
    patterns: [
      anywhere(raw`${download}.*\|\s*${shell}\b`),
      command('sh|bash|zsh|eval|source', raw`\s+(?:-\w+\s+)?["']?[$<]\(\s*${download}`),
    ],
  },
  {
    reason: 'runs an encoded or hidden command',
    patterns: [
      anywhere(raw`(?<!\S)-(?:EncodedCommand|enc|e)\s+[a-z0-9+/=]{20,}`),
      anywhere(raw`\b(?:iex|Invoke-Expression)\s*\(`),
    ],
  },
  {
    reason: 'rewrites git history',
    patterns: [
      anywhere(raw`${git}push\b.*\s(?:--force|-f)\b`),
      anywhere(raw`${git}(?:reset\s+--hard|clean\b.*\s-[a-z]*f|branch\s+-D\b|(?:checkout\s+--|restore)\s+\.)`),
    ],
  },
  {
    reason: 'sends something to other people',
    patterns: [command(raw`Send-MailMessage|sendmail|mail\s+-s|mutt|msmtp`), tells('Mail|Messages', 'send')],
  },
];

/**
 * Why the user has to say yes before this command runs, or null when it may simply run. `outwardLinks` are the names of
 * the workspace's links to folders outside it.
 */
export function reasonToAskBeforeRunning(commandText: string, outwardLinks: readonly string[] = []): string | null {
  const text = commandText.replace(lineContinuation, ' ').trim();
  const applies = ({ patterns, isAboutFiles }: AskRule) =>
    patterns.some((pattern) => pattern.test(text)) &&
    !(isAboutFiles && staysInsideWorkspace(text, outwardLinks) && spellsOutTargets(text, patterns));
  return askRules.find(applies)?.reason ?? null;
}
