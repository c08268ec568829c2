/** The address of a pane of Privacy & Security in the System Settings of macOS. */
export function privacyPaneURL(pane: `Privacy_${string}`): string {
  return `x-apple.systempreferences:com.apple.preference.security?${pane}`;
}
