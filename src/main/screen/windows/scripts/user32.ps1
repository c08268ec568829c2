Add-Type -Namespace Pavu -Name PavuUser32 -MemberDefinition @'
[DllImport("user32.dll")] public static extern IntPtr GetForegroundWindow();
[DllImport("user32.dll")] public static extern uint GetWindowThreadProcessId(IntPtr window, out uint processId);
[DllImport("user32.dll")] public static extern bool SetProcessDpiAwarenessContext(IntPtr context);
[DllImport("user32.dll")] public static extern IntPtr SetThreadDpiAwarenessContext(IntPtr context);
'@

function Get-FrontWindow {
  $window = [Pavu.PavuUser32]::GetForegroundWindow()
  if ($window -eq [IntPtr]::Zero) { return $null }
  return $window
}

# Windows scales the coordinates of a process that has not declared itself aware of each display's density.
function Use-PhysicalPixels {
  $perMonitorAware = [IntPtr]::new(-4)
  if (-not [Pavu.PavuUser32]::SetProcessDpiAwarenessContext($perMonitorAware)) {
    $null = [Pavu.PavuUser32]::SetThreadDpiAwarenessContext($perMonitorAware)
  }
}
