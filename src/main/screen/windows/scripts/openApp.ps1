# Starts a program by its name, or else the Start Menu shortcut whose name fits best. Prints "started" or "none".

function Find-Shortcut($Name) {
  $shortcuts = foreach ($base in @($env:ProgramData, $env:APPDATA)) {
    $folder = "$base\Microsoft\Windows\Start Menu\Programs"
    if (-not (Test-Path -LiteralPath $folder)) { continue }
    Get-ChildItem -LiteralPath $folder -Filter '*.lnk' -File -Recurse -ErrorAction SilentlyContinue
  }
  # Of the names that hold the one asked for, an equal one is the shortest.
  return $shortcuts |
    Where-Object { $_.BaseName.IndexOf($Name, [StringComparison]::OrdinalIgnoreCase) -ge 0 } |
    Sort-Object { $_.BaseName.Length } |
    Select-Object -First 1
}

function Start-App($Name) {
  try {
    Start-Process -FilePath $Name
  } catch {
    $shortcut = Find-Shortcut $Name
    if ($null -eq $shortcut) { return 'none' }
    Invoke-Item -LiteralPath $shortcut.FullName
  }
  return 'started'
}

Write-Line (Start-App ([string]$Parameters.name))
