# Prints the name of the app in front.

function Read-FrontApp {
  $window = Get-FrontWindow
  if ($null -eq $window) { return $null }
  $processId = [uint32]0
  $null = [Pavu.PavuUser32]::GetWindowThreadProcessId($window, [ref]$processId)
  return Get-AppName $processId
}

Write-Json (Read-FrontApp)
