# Goes in front of every script. $Parameters holds what the caller sent.

$ErrorActionPreference = 'Stop'
$ProgressPreference = 'SilentlyContinue'
[Console]::OutputEncoding = [System.Text.UTF8Encoding]::new($false)

# Past the host's formatter, which may break long lines at the width of its window.
function Write-Line($Text) {
  [Console]::Out.WriteLine($Text)
}

function Write-Json($Value) {
  if ($null -eq $Value) {
    Write-Line 'null'
  } else {
    Write-Line (ConvertTo-Json -InputObject $Value -Compress -Depth 5)
  }
}
