import { factsOf, type WidgetKind } from "../model/widget-kind";

/** Kinds under one heading. Its text is among the designer's, as "preset." and the name. */
interface KindGroup {
  readonly name: "Paths" | "Select" | "Applicators";
  readonly icon: string;
  readonly kinds: readonly WidgetKind[];
}

const menu: readonly (WidgetKind | KindGroup)[] = [
  "string",
  "variable",
  "number",
  { name: "Paths", icon: "i-lets-icons:folder-file", kinds: ["file", "save", "dir"] },
  "credential",
  "secret",
  "boolean",
  "integer",
  "color",
  "text",
  "object",
  "array",
  { name: "Select", icon: "i-octicon:multi-select-16", kinds: ["select", "multiSelect"] },
  "date",
  "any",
  "binary",
  "null",
  {
    name: "Applicators",
    icon: "i-icon-park-outline:left-and-right-branch",
    kinds: ["anyOf", "allOf", "oneOf"],
  },
];

const isAllOrOneOf = (kind: WidgetKind) => kind === "allOf" || kind === "oneOf";
const canBePart = (kind: WidgetKind) => !factsOf(kind).outermost;

/** Which kinds can be chosen where. */
export const kindRules = {
  input: (kind) => !isAllOrOneOf(kind),
  output: (kind) => !isAllOrOneOf(kind) && kind !== "anyOf",
  /** A value that stands in the flow itself. */
  valueNode: (kind) => canBePart(kind) && kind !== "any",
  /** What a block lets its additional handles be. */
  restriction: (kind) => !isAllOrOneOf(kind) && kind !== "any" && kind !== "anyOf",
  /** A field or an item. */
  part: canBePart,
  /** One of several types. */
  option: (kind) => canBePart(kind) || kind === "binary",
  /** What a node chooses where anything may stand. */
  choice: (kind) => canBePart(kind) && kind !== "select" && kind !== "multiSelect",
} satisfies Readonly<Record<string, (kind: WidgetKind) => boolean>>;

/** The kinds to choose from, in their order. A group without any is left out. */
export function kindMenu(allows: (kind: WidgetKind) => boolean): readonly (WidgetKind | KindGroup)[] {
  return menu.flatMap((entry) => {
    if (typeof entry === "string") return allows(entry) ? entry : [];
    const kinds = entry.kinds.filter(allows);
    return kinds.length > 0 ? { ...entry, kinds } : [];
  });
}
