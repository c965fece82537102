import { isRecord } from "./is-record";

/** The same data with all texts in it changed, however deep they lie. Names stay, and so do fields that are called `except`. */
export function mapTexts<Data>(data: Data, change: (text: string) => string, except?: string): Data;
export function mapTexts(data: unknown, change: (text: string) => string, except?: string): unknown {
  if (typeof data === "string") return change(data);
  if (Array.isArray(data)) return data.map((item) => mapTexts(item, change, except));
  if (!isRecord(data)) return data;
  return Object.fromEntries(
    Object.entries(data).map(([name, field]) => [
      name,
      name === except ? field : mapTexts(field, change, except),
    ]),
  );
}
