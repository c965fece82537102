import { cloneElement, createElement, type CSSProperties, isValidElement, type ReactNode, use } from "react";
import { AuthoredContext } from "./coded-text";

interface AuthorLookProps {
  readonly look: CSSProperties;
  /** Stands among words. */
  readonly isInline: boolean;
  readonly children: ReactNode;
}

/** A piece of text as its author wants it to look. In a chat it looks like all others. */
export function AuthorLook({ look, isInline, children }: AuthorLookProps) {
  if (!use(AuthoredContext)) return children;
  if (isValidElement<{ style?: CSSProperties }>(children) && typeof children.type === "string") {
    return cloneElement(children, { style: { ...children.props.style, ...look } });
  }
  return createElement(isInline ? "span" : "div", { style: look }, children);
}

const colour =
  /^(?!initial|inherit|unset|revert|transparent)(?:#[\da-f]{3,8}|[a-z]+|(?:rgb|hsl)a?\([\d\s.,%/]+\))$/i;
const alignment = /^(?:left|right|center|justify|start|end)$/;

/** How far from the size of the text around it. */
const sizes = { least: 0.6, most: 3 };
const usualPixels = 15;

/** Colours, alignment and sizes. With more, a text could cover the page around it. */
export function lookOf(element: HTMLElement): CSSProperties | undefined {
  const { color, backgroundColor, textAlign, fontSize } = element.style;
  const align = textAlign || (element.localName === "center" ? "center" : element.getAttribute("align"));
  const look: CSSProperties = {
    ...(colour.test(color) && { color }),
    ...(colour.test(backgroundColor) && { backgroundColor }),
    ...(align && alignment.test(align) && { textAlign: align as CSSProperties["textAlign"] }),
    ...sizeOf(fontSize),
  };
  return Object.keys(look).length > 0 ? look : undefined;
}

function sizeOf(text: string): CSSProperties {
  const [, number = "", unit = ""] = /^([\d.]+)(px|r?em|%)$/.exec(text) ?? [];
  const size = Number(number) / ({ px: usualPixels, "%": 100 }[unit] ?? 1);
  return size > 0 ? { fontSize: `${Math.min(sizes.most, Math.max(sizes.least, size))}em` } : {};
}
