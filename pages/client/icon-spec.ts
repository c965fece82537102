/** Tells whether a text names an icon or a picture, as ":collection:icon:" or by its address. @public */
export function isIconSpec(value: string | undefined): boolean {
  return /^(https?:\/\/|data:)/.test(value ?? "") || /^:.{4,}:$/s.test(value ?? "");
}
