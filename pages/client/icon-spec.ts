/** An icon of a published set. */
export interface IconSpec {
  readonly collection: string;
  readonly icon: string;
  readonly color: string;
}

/** Tells whether a text names an icon or a picture, as ":collection:icon:" or by its address. */
export function isIconSpec(value: string | undefined): boolean {
  return /^(https?:\/\/|data:)/.test(value ?? "") || /^:.{4,}:$/s.test(value ?? "");
}

/** Reads ":collection:icon:" and ":collection:icon:color:"; nothing for any other text. */
export function parseIconSpec(text: string): IconSpec | undefined {
  if (!/^:.+:$/s.test(text)) return undefined;
  const [, collection, icon, color] = text.split(":");
  if (collection && icon) return { collection, icon, color: color || "currentColor" };
  console.warn(`Don't load icon spec: ${text}`);
  return undefined;
}

/** The text for an icon. */
export function formatIconSpec({ collection, icon, color }: IconSpec): string {
  return /^currentColor$/i.test(color) ? `:${collection}:${icon}:` : `:${collection}:${icon}:${color}:`;
}
