import { createElement, Fragment, type ReactNode } from "react";
import { CodeBlock } from "./code-block";
import { Formula } from "./formula";
import { formulaElement } from "./markdown-syntax";

/**
 * Makes views of markup, from a document that runs and loads nothing. Only the elements and attributes that are named
 * here ever reach the page, whatever the markup holds.
 */
export function markupElements(markup: string, isGrowing: boolean): ReactNode {
  const { body } = new DOMParser().parseFromString(markup, "text/html");
  return createElement(Fragment, null, ...childrenOf(body, isGrowing));
}

function childrenOf(parent: Element, isGrowing: boolean): ReactNode[] {
  return Array.from(parent.childNodes, (node) => {
    if (node instanceof Text) return node.data;
    return node instanceof HTMLElement ? viewOf(node, isGrowing) : null;
  });
}

/** Drawn as they are, without any attribute. */
const plain = new Set(
  "p h1 h2 h3 h4 h5 h6 hr br blockquote ul dl dt dd div strong b em i u s del ins sub sup small mark kbd samp var cite q code caption figure figcaption summary ruby rt rp thead tbody tfoot tr".split(
    " ",
  ),
);
/** Nothing of them is shown, not even their text. */
const cut = new Set(
  "script style template noscript iframe frame frameset noframes object embed applet audio video canvas select textarea button datalist title head".split(
    " ",
  ),
);

function viewOf(element: HTMLElement, isGrowing: boolean): ReactNode {
  const name = element.localName;
  if (cut.has(name)) return null;
  if (name === "pre") {
    return (
      <CodeBlock
        code={element.textContent}
        language={element.dataset["language"] ?? ""}
        isOpen={isGrowing && "open" in element.dataset}
      />
    );
  }
  if (name === formulaElement)
    return <Formula source={element.textContent} isDisplayed={"display" in element.dataset} />;
  const children = childrenOf(element, isGrowing);
  if (plain.has(name)) return createElement(name, null, ...children);
  switch (name) {
    case "a": {
      const href = webAddress(element.getAttribute("href"));
      return href ? (
        <a href={href} target="_blank" rel="noopener noreferrer">
          {...children}
        </a>
      ) : (
        <>{...children}</>
      );
    }
    case "img":
      return (
        <img src={pictureAddress(element.getAttribute("src"))} alt={element.getAttribute("alt") ?? ""} />
      );
    case "input":
      return element.getAttribute("type") === "checkbox" ? (
        <i role="img" data-checked={element.hasAttribute("checked")} />
      ) : null;
    case "ol":
      return <ol start={Number(element.getAttribute("start") ?? 1)}>{...children}</ol>;
    case "li":
      return <li>{...children}</li>;
    case "table":
      return (
        <div className="table">
          <table>{...children}</table>
        </div>
      );
    case "th":
    case "td":
      return createElement(name, { align: element.getAttribute("align") ?? undefined }, ...children);
    case "details":
      return <details>{...children}</details>;
  }
  return <>{...children}</>;
}

function webAddress(text: string | null): string | undefined {
  return text && URL.canParse(text) && /^https?:$/.test(new URL(text).protocol) ? text : undefined;
}

function pictureAddress(text: string | null): string | undefined {
  return text?.startsWith("data:image/") ? text : webAddress(text);
}
