import type { FocusedElement } from '../probes/probeRecords';

/** The screen map's word for each control type of UI Automation that it lists. */
export const roleWords: Readonly<Record<string, string>> = {
  Button: 'button',
  Edit: 'field',
  CheckBox: 'checkbox',
  RadioButton: 'option',
  SplitButton: 'menu button',
  Hyperlink: 'link',
  Slider: 'slider',
  ComboBox: 'combo box',
  TabItem: 'tab',
  MenuItem: 'menu item',
  ListItem: 'cell',
  TreeItem: 'cell',
};

const containerRoles = new Set(['Document', 'Pane', 'Window', 'Group', 'Custom', 'Text', 'List', 'Table']);

/** An app that does not say what has focus names one of its containers instead. */
export function namesRealFocus({ isEditable, role }: FocusedElement): boolean {
  return isEditable || Boolean(role && !containerRoles.has(role));
}
