import { textOf } from "#/base/read-fields";

const published = new Set<string>();

/**
 * Reads the icon of a published package or agent. Its author has read nothing of the user's. The assistant has, which names
 * icons for flows and new agents: asking for these would tell strangers whatever their addresses say.
 */
export function publishedIconOf(value: unknown): string | undefined {
  const icon = textOf(value);
  if (icon?.startsWith("http")) published.add(icon);
  return icon;
}

export const isPublishedIcon = (address: string): boolean => published.has(address);
