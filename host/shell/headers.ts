import type { Headers } from "./shell";

/** Sets headers once each, whatever case the response wrote them in. */
export function withHeaders(headers: Headers, set: Readonly<Record<string, string>>): Headers {
  const names = new Set(Object.keys(set).map((name) => name.toLowerCase()));
  const kept = Object.entries(headers).filter(([name]) => !names.has(name.toLowerCase()));
  const added = Object.entries(set).map(([name, value]) => [name, [value]]);
  return Object.fromEntries([...kept, ...added]);
}

/** A header's name as the response writes it. */
export const nameIn = (headers: Headers, name: string): string =>
  Object.keys(headers).find((own) => own.toLowerCase() === name.toLowerCase()) ?? name;
