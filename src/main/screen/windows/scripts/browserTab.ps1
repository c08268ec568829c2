# Prints the address bar's text and the title of the front window.

$addressBarName = 'address|url|search or enter|enter address'

function Read-AddressAmong($Fields) {
  foreach ($field in $Fields) {
    if ($field.Current.Name -notmatch $addressBarName) { continue }
    $pattern = Get-Pattern $field ([System.Windows.Automation.ValuePattern]::Pattern)
    if ($null -ne $pattern) { return $pattern.Current.Value }
  }
  return $null
}

# The address bar is usually the first field. Finding them all walks the whole page, which can take seconds.
function Read-Address($Root) {
  $isEdit = New-ControlTypeCondition ([System.Windows.Automation.ControlType]::Edit)
  $descendants = [System.Windows.Automation.TreeScope]::Descendants
  $first = $Root.FindFirst($descendants, $isEdit)
  if ($null -eq $first) { return $null }
  $address = Read-AddressAmong @($first)
  if ($null -ne $address) { return $address }
  return Read-AddressAmong ($Root.FindAll($descendants, $isEdit))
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
