# Prints what lies under a physical pixel and the control that would take a click there; presses it when asked.

$maximumClimb = 5

function Find-Control($Start) {
  $element = $Start
  for ($climbed = 0; $null -ne $element -and $climbed -le $maximumClimb; $climbed++) {
    $description = Get-Description $element
    if ($description.isActionable -and $null -ne $description.frame) {
      return @{ element = $element; description = $description }
    }
    $element = [System.Windows.Automation.TreeWalker]::ControlViewWalker.GetParent($element)
  }
  return $null
}

function Invoke-Press($Element) {
  foreach ($pattern in @(Get-PressPatterns $Element)) {
    try {
      if ($pattern -is [System.Windows.Automation.InvokePattern]) {
        $pattern.Invoke()
      } elseif ($pattern -is [System.Windows.Automation.TogglePattern]) {
        $pattern.Toggle()
      } else {
        $pattern.Select()
      }
      return $true
    } catch {
      # A control may offer a pattern and still refuse it; the next one gets its turn.
      continue
    }
  }
  return $false
}

function Read-Hit {
  $point = [System.Windows.Point]::new($Parameters.x, $Parameters.y)
  # An elevated window does not answer.
  try { $element = [System.Windows.Automation.AutomationElement]::FromPoint($point) } catch { return $null }
  if ($null -eq $element) { return $null }

  # Everything is read before the press, which may take the element away.
  $hit = Get-Description $element
  try { $processId = [int]$element.Current.ProcessId } catch { $processId = 0 }
  $result = [ordered]@{
    appName = Get-AppName $processId
    pid = $processId
    hit = [ordered]@{ role = $hit.role; name = $hit.name }
    control = $null
    pressed = $null
  }

  $found = Find-Control $element
  if ($null -eq $found) { return $result }
  $control = $found.description
  $result.control = [ordered]@{
    role = $control.role
    name = $control.name
    frame = $control.frame
    canPress = $control.canPress
  }
  if ($Parameters.shouldPress) { $result.pressed = Invoke-Press $found.element }
  return $result
}

Use-PhysicalPixels
Write-Json (Read-Hit)
