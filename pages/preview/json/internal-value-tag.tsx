/*
 * Draws a small tag for a value that stands in for something else. `looksOf` picks icon, title and
 * text by kind, and both title and text go through `shownLine` before they are drawn. Only a
 * secret with a click handler becomes a button; anything else is a span with the same look.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTranslate } from "#/texts/page-texts";
import type { InternalValue } from "./internal-value";
import styles from "./internal-value-tag.module.css";

interface InternalValueTagProps {
  readonly data: InternalValue;
  readonly onClick: ((kind: string, value: string) => void) | undefined;
}

export function InternalValueTag({ data: { kind, value = "" }, onClick }: InternalValueTagProps) {
  const { icon, title, text } = looksOf(kind, value, useTranslate());
  const content = (
    <>
      {icon && <i className={icon} aria-hidden />}
      {shownLine(text)}
    </>
  );
  const look = { className: styles.tag, title: shownLine(title), "data-kind": kind };
  return kind === "secret" && onClick ? (
    <button type="button" {...look} onClick={() => onClick(kind, value)}>
      {content}
    </button>
  ) : (
    <span {...look}>{content}</span>
  );
}

function looksOf(kind: string, value: string, t: PageTranslate) {
  // Shared by the three kinds of variable, which spread it first so that their own icon and title
  // win over it.
  const variable = { title: t("jsonViewer.var"), text: `${t("jsonViewer.var")}…` };
  switch (kind) {
    case "secret":
      // Without a value the title says "unknown", while the text has nothing to put in its place.
      return {
        icon: "i-fluent-emoji-flat:key",
        title: `${t("jsonViewer.secret")}: ${value || "unknown"}`,
        text: value,
      };
    case "bin":
      return { icon: "i-charm:binary", title: t("jsonViewer.bin"), text: `${t("jsonViewer.bin")}…` };
    case "var-nodejs":
      return { ...variable, icon: "i-logos:nodejs-icon-alt", title: `Node.js ${variable.title}` };
    case "var-python":
      return { ...variable, icon: "i-logos:python", title: `Python ${variable.title}` };
    case "var-unknown":
      return { ...variable, icon: "i-fluent:braces-variable-24-filled" };
    // A kind that isn't listed goes by its own name and value, without an icon.
    default:
      return { title: kind, text: value };
  }
}
