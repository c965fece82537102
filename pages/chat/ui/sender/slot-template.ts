import { offeredTexts } from "#/base/foreign-text/offered-text";
import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf } from "#/base/read-fields";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";

/** A piece of a sample message: words that stand fast, or a place to fill in. */
export type Slot =
  | { readonly kind: "text"; readonly value: string }
  | { readonly kind: "input"; readonly value: string; readonly placeholder: string }
  | {
      readonly kind: "select";
      readonly value: string;
      readonly placeholder: string;
      readonly options: readonly string[];
    };

/** Nobody fills in more places, and the page would wait for them. */
const mostPieces = 500;

/** The sample message that an agent's author has written; pieces that are none are left out. */
export function readSlots(config: unknown, t: PageTranslate): readonly Slot[] {
  const offered = offeredTexts();
  // An author may write a text or the key of one of ours. What is no key comes back as it is.
  const textOf = (text: unknown) =>
    typeof text === "string" ? offered(t(text as PageTextKey)) : typeof text === "number" ? String(text) : "";

  const slots = listOf(config)
    .filter(isRecord)
    .flatMap(({ type, value, props }): Slot[] => {
      const { defaultValue, placeholder, options } = fieldsOf(props);
      const field = { value: textOf(defaultValue), placeholder: textOf(placeholder) };
      switch (type) {
        case "text":
          return [{ kind: "text", value: textOf(value) }];
        case "input":
          return [{ kind: "input", ...field }];
        case "select":
          return [{ kind: "select", ...field, options: listOf(options).map(textOf) }];
        default:
          return [];
      }
    });
  const rest = slots.splice(mostPieces);
  return rest.length > 0 ? [...slots, { kind: "text", value: textOfSlots(rest) }] : slots;
}

/** The message as it is filled in. */
export function textOfSlots(slots: readonly Slot[]): string {
  return slots.map(({ value }) => value).join("");
}
