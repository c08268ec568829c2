# Prints the element that has keyboard focus.

function Read-Contents($Element, $Role, $IsPassword) {
  $valuePattern = Get-Pattern $Element ([System.Windows.Automation.ValuePattern]::Pattern)
  if ($null -ne $valuePattern -and -not $valuePattern.Current.IsReadOnly) {
    if ($IsPassword) { return @{ isEditable = $true; value = $null } }
    return @{ isEditable = $true; value = $valuePattern.Current.Value }
  }

  $textPattern = Get-Pattern $Element ([System.Windows.Automation.TextPattern]::Pattern)
  $takesText = $Role -eq 'Edit' -or $Role -eq 'Document' -or $Element.Current.IsKeyboardFocusable
  if ($null -ne $textPattern -and $takesText) {
    if ($IsPassword) { return @{ isEditable = $true; value = $null } }
    return @{ isEditable = $true; value = $textPattern.DocumentRange.GetText([int]$Parameters.maximumValueLength) }
  }

  return @{ isEditable = $Role -eq 'Edit'; value = $null }
}

function Read-FocusedElement {
  # Focus may be nowhere, or in a window that is closing.
  try { $element = [System.Windows.Automation.AutomationElement]::FocusedElement } catch { return $null }
  if ($null -eq $element) { return $null }

  $description = Get-Description $element
  try { $isPassword = [bool]$element.Current.IsPassword } catch { $isPassword = $false }
  $contents = Read-Contents $element $description.role $isPassword
  $value = $contents.value
  if ($null -ne $value -and $value.Length -gt $Parameters.maximumValueLength) { $value = $null }
  $appName = Get-AppName $element.Current.ProcessId
  if ([string]::IsNullOrWhiteSpace($appName)) { $appName = 'the app in front' }
  $label = $description.name
  if ($label -eq '') { $label = $null }

  return [ordered]@{
    appName = $appName
    role = $description.role
    isEditable = $contents.isEditable
    value = $value
    label = $label
    isSecure = $isPassword
  }
}

Write-Json (Read-FocusedElement)
