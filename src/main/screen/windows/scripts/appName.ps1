function Get-AppName($ProcessId) {
  if ($ProcessId -le 0) { return $null }
  $process = Get-Process -Id $ProcessId -ErrorAction SilentlyContinue
  if ($null -eq $process) { return $null }
  # The modules of an elevated process are closed to us.
  try { $name = $process.MainModule.FileVersionInfo.FileDescription } catch { $name = $null }
  if ([string]::IsNullOrWhiteSpace($name)) { $name = $process.ProcessName }
  return $name.Trim()
}
