import type designer from "#/texts/source/tables/designer";
import type { Translate } from "#/texts/translate";

type Refusal = "empty" | "banned" | "duplicate";

/** Why nothing new can have this name beside those in use. */
export function nameRefusal(name: string, names: readonly string[]): Refusal | undefined {
  if (name === "") return "empty";
  if (name === "__proto__") return "banned";
  return names.includes(name) ? "duplicate" : undefined;
}

const messages = {
  handle: "handleEditor.renaming",
  group: "handleGroup.renaming",
  field: "inputHandleEditor.widget.object",
} as const;

/** What people read while they type a name that can't be given. The former name always can. */
export function renamingMessage(
  translate: Translate<typeof designer>,
  what: keyof typeof messages,
  name: string,
  formerName: string,
  names: readonly string[],
): string | undefined {
  const refusal = name === formerName ? undefined : nameRefusal(name, names);
  return refusal && translate(`${messages[what]}.${refusal}`, { name });
}
