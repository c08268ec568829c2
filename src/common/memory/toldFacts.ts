const entryPattern = /^remember \[(.+)\]$/;

/** A moment is recorded after the facts told in it, so it is its list of tools that ties them together. */
export function toldFactEntry(factId: string): string {
  return `remember [${factId}]`;
}

export function toldFactIds(toolsUsed: string[]): string[] {
  return toolsUsed.flatMap((entry) => entryPattern.exec(entry)?.[1] ?? []);
}

export function withoutFactId(entry: string): string {
  return entry.replace(entryPattern, 'remember');
}
