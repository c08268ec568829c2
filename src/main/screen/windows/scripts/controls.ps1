# Prints the named controls of the front window, with their frames in physical pixels.

$maximumControls = 400
$maximumNameLength = 60
$roleWords = $Parameters.roleWords

# One request brings every property along; asking each control in turn would take seconds.
function Find-Controls($Window) {
  $root = [System.Windows.Automation.AutomationElement]::FromHandle($Window)
  $conditions = foreach ($role in $roleWords.PSObject.Properties.Name) {
    New-ControlTypeCondition ([System.Windows.Automation.ControlType]::$role)
  }
  $anyControl = [System.Windows.Automation.OrCondition]::new([System.Windows.Automation.Condition[]]$conditions)

  $request = [System.Windows.Automation.CacheRequest]::new()
  $request.AutomationElementMode = [System.Windows.Automation.AutomationElementMode]::None
  $request.Add([System.Windows.Automation.AutomationElement]::NameProperty)
  $request.Add([System.Windows.Automation.AutomationElement]::ControlTypeProperty)
  $request.Add([System.Windows.Automation.AutomationElement]::BoundingRectangleProperty)
  $request.Add([System.Windows.Automation.AutomationElement]::IsOffscreenProperty)
  $request.Add([System.Windows.Automation.AutomationElement]::HelpTextProperty)
  $request.Push()
  try {
    return $root.FindAll([System.Windows.Automation.TreeScope]::Descendants, $anyControl)
  } finally {
    $request.Pop()
  }
}

function Read-Controls {
  $window = Get-FrontWindow
  if ($null -eq $window) { return }
  $elements = @(Find-Controls $window | Select-Object -First $maximumControls)
  foreach ($element in $elements) {
    $properties = $element.Cached
    $role = Get-Role $properties
    $word = $roleWords.$role
    $frame = Get-Frame $properties
    $name = Get-Name $properties $maximumNameLength
    if ($properties.IsOffscreen -or $null -eq $word -or $null -eq $frame -or $name -eq '') { continue }
    [ordered]@{ role = $word; name = $name; x = $frame.x; y = $frame.y; w = $frame.width; h = $frame.height }
  }
}

Use-PhysicalPixels
Write-Json @(Read-Controls)
