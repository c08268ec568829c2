/** Sets the session up, runs `$pavuCommand`, and fails when its last statement did. One line, with no double quote. */
function runnerFor(encodedCommand: string): string {
  const decoded = `[Text.Encoding]::Unicode.GetString([Convert]::FromBase64String('${encodedCommand}'))`;
  const reportSyntaxError = '[Console]::Error.WriteLine($_.Exception.GetBaseException().Message); exit 1';
  return [
    "$ProgressPreference = 'SilentlyContinue'",
    '$OutputEncoding = [Console]::OutputEncoding = [Text.UTF8Encoding]::new($false)',
    // Python would write to a pipe in the system's code page.
    "$env:PYTHONIOENCODING = 'utf-8'",
    `try { $pavuCommand = [ScriptBlock]::Create(${decoded}) } catch { ${reportSyntaxError} }`,
    '$pavuSucceeded = $true',
    // Without Out-Default, an exit would drop a table that is still being laid out.
    '. $pavuCommand | Out-Default',
    'if (-not $pavuSucceeded) { exit 1 }',
  ].join('; ');
}

/**
 * For -EncodedCommand, Windows PowerShell writes errors and progress as CLIXML markup, whatever it is told. For -Command
 * it writes text, so that is used, with the command inside it in Base64, where no quote of its own can get lost.
 */
export function powerShellArguments(command: string): string[] {
  // Outside the block, `$?` would tell only that the block ran.
  const encoded = Buffer.from(`${command}\n\n$pavuSucceeded = $?`, 'utf16le').toString('base64');
  return ['-NoProfile', '-NonInteractive', '-NoLogo', '-ExecutionPolicy', 'Bypass', '-Command', runnerFor(encoded)];
}
