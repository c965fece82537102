/** The words of something that is on or off: always the same, or some for each state. */
export type ToggleLabel = string | { readonly true: string; readonly false: string };

export function toggleLabelText(label: ToggleLabel, isOn: boolean): string {
  return typeof label === "string" ? label : label[`${isOn}`];
}
