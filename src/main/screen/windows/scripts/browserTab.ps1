# Prints the address bar's text and the title of the front window.

$addressBarName = 'address|url|search or enter|enter address'

function Read-Address($Root) {
  $isEdit = New-ControlTypeCondition ([System.Windows.Automation.ControlType]::Edit)
  foreach ($field in $Root.FindAll([System.Windows.Automation.TreeScope]::Descendants, $isEdit)) {
    if ($field.Current.Name -notmatch $addressBarName) { continue }
    $pattern = Get-Pattern $field ([System.Windows.Automation.ValuePattern]::Pattern)
    if ($null -ne $pattern) { return $pattern.Current.Value }
  }
  return $null
}

function Read-Tab {
  $window = Get-FrontWindow
  if ($null -eq $window) { return $null }
  $root = [System.Windows.Automation.AutomationElement]::FromHandle($window)
  return [ordered]@{
    url = Read-Address $root
    title = $root.Current.Name
  }
}

Write-Json (Read-Tab)
