/*
 * Shows a record or a list as a tree whose outer three levels start open. Before it is drawn,
 * `shorten` copies the whole data with its long texts cut, so the caller's data stays as it was
 * and the tree never holds the full texts.
 */
import { JsonView } from "react-json-view-lite";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./json-tree.module.css";

interface JsonTreeProps {
  /** A record or a list. */
  readonly data: object;
}

const longestText = 200;

/** Nested data, to fold and unfold. Long texts are cut short. */
export function JsonTree({ data }: JsonTreeProps) {
  const t = useTranslate();
  return (
    <JsonView
      data={shorten(data) as object}
      shouldExpandNode={(level) => level < 3}
      clickToExpandNode
      style={{
        container: styles.tree!,
        childFieldsContainer: styles.fields!,
        basicChildStyle: styles.field!,
        label: styles.name!,
        clickableLabel: styles.name!,
        stringValue: styles.text!,
        numberValue: styles.value!,
        booleanValue: styles.value!,
        nullValue: styles.value!,
        undefinedValue: styles.value!,
        otherValue: styles.value!,
        punctuation: styles.mark!,
        expandIcon: styles.expand!,
        collapseIcon: styles.collapse!,
        collapsedContent: styles.folded!,
        ariaLables: { collapseJson: t("collapse"), expandJson: t("expand") },
        stringifyStringValues: true,
      }}
    />
  );
}

/**
 * Rebuilds lists and records at any depth, so the data must hold no cycles. A text of 250
 * characters becomes its first 200 and "…", while one of 200 stays whole. Keys aren't cut.
 */
function shorten(value: unknown): unknown {
  if (typeof value === "string")
    return value.length > longestText ? `${value.slice(0, longestText)}…` : value;
  if (Array.isArray(value)) return value.map(shorten);
  if (typeof value !== "object" || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, shorten(field)]));
}
