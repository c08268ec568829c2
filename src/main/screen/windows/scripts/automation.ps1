# Goes in front of every script that asks UI Automation.

Add-Type -AssemblyName UIAutomationClient
Add-Type -AssemblyName UIAutomationTypes
Add-Type -AssemblyName WindowsBase

# Without these providers every classic button and field is a nameless pane. UI Automation loads them by itself, but
# its one attempt throws when the caller is a script; a registration that comes after that attempt goes through.
function Register-ClassicControls {
  for ($attempt = 1; $attempt -le 2; $attempt++) {
    try {
      Add-Type -AssemblyName UIAutomationClientsideProviders
      $providers = [UIAutomationClientsideProviders.UIAutomationClientSideProviders]::ClientSideProviderDescriptionTable
      [System.Windows.Automation.ClientSettings]::RegisterClientSideProviders($providers)
      return
    } catch {
      # Apps that bring their own providers can be read all the same.
      continue
    }
  }
}

Register-ClassicControls

$maximumElementNameLength = 80
$actionableRoles = @(
  'Button', 'Hyperlink', 'MenuItem', 'CheckBox', 'RadioButton', 'ComboBox', 'TabItem', 'SplitButton',
  'ListItem', 'TreeItem', 'DataItem', 'Edit', 'Document', 'Slider', 'Spinner'
)

# $Properties is an element's Current or Cached record.
function Get-Role($Properties) {
  if ($null -eq $Properties.ControlType) { return '' }
  return $Properties.ControlType.ProgrammaticName.Replace('ControlType.', '')
}

function Get-Name($Properties, $MaximumLength) {
  $name = [string]$Properties.Name
  if ([string]::IsNullOrWhiteSpace($name)) { $name = [string]$Properties.HelpText }
  $name = $name.Trim()
  return $name.Substring(0, [Math]::Min($name.Length, $MaximumLength))
}

function Get-Frame($Properties) {
  $box = $Properties.BoundingRectangle
  if ($null -eq $box -or $box.IsEmpty -or $box.Width -le 0 -or $box.Height -le 0) { return $null }
  if ([double]::IsInfinity($box.Width) -or [double]::IsInfinity($box.Height)) { return $null }
  return [ordered]@{ x = $box.X; y = $box.Y; width = $box.Width; height = $box.Height }
}

function Get-Pattern($Element, $Pattern) {
  $found = $null
  if ($Element.TryGetCurrentPattern($Pattern, [ref]$found)) { return $found }
  return $null
}

function Get-PressPatterns($Element) {
  $kinds = @(
    [System.Windows.Automation.InvokePattern]::Pattern,
    [System.Windows.Automation.TogglePattern]::Pattern,
    [System.Windows.Automation.SelectionItemPattern]::Pattern
  )
  foreach ($kind in $kinds) {
    $pattern = Get-Pattern $Element $kind
    if ($null -ne $pattern) { $pattern }
  }
}

function Get-Description($Element) {
  $properties = $Element.Current
  $role = Get-Role $properties
  $pressPatterns = @(Get-PressPatterns $Element)
  return @{
    role = $role
    name = Get-Name $properties $maximumElementNameLength
    frame = Get-Frame $properties
    canPress = $pressPatterns.Count -gt 0
    isActionable = $actionableRoles -contains $role
  }
}

function New-ControlTypeCondition($ControlType) {
  $property = [System.Windows.Automation.AutomationElement]::ControlTypeProperty
  return [System.Windows.Automation.PropertyCondition]::new($property, $ControlType)
}
