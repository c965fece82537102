import { createElement, Fragment, type ReactNode } from "react";
import { asCode } from "#/base/foreign-text/written-order";
import { decodeUrlText } from "#/base/url-path";
import { isWebAddress } from "#/base/web-address";
import { foreignPlace } from "#/pages/client/own-address";
import { lazyView } from "#/pages/kit/lazy-module";
import { WhenSeen } from "#/pages/kit/when-seen";
import { CodeBlock } from "../code/code-block";
import { LoadOnClick } from "../load-on-click";
import { Sound } from "../media/media-preview";
import { WebLink } from "../web-link";
import { AuthorLook, lookOf } from "./author-look";
import { CodedText, hasShortCode } from "./coded-text";
import { Diagram } from "./diagrams/diagram";
import { Formula } from "./formulas/formula";
import { formulaElement } from "./formulas/formula-syntax";
import { embeddedVideo, linkedVideo } from "./linked-video";
import { PlaceLink } from "./place-link";
import { TextPicture } from "./text-picture";
import { cutElements, namesIn } from "./written-markup";
import styles from "./markup.module.css";

/**
 * Makes views of markup, which is read into a document that loads and runs nothing. Only what is named here comes onto
 * the page, whatever the markup holds.
 */
export function markupElements(
  markup: string,
  { isGrowing, base, isAuthored, withNames }: MarkupOptions,
): ReactNode {
  const { body } = new DOMParser().parseFromString(markup, "text/html");
  const texts = document.createNodeIterator(body, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode())
    text.nodeValue = withNames(text.nodeValue!);
  if (body.querySelectorAll("*").length > mostForTag * markup.split("<").length) return body.textContent;
  if (isAuthored) changeAddresses(body, (address) => address.replaceAll(/(?<=[^:/])\/{2,}/g, "/"));
  // Addresses may only tell the way from where the text lies.
  if (base) {
    changeAddresses(body, (address) =>
      !address.startsWith("#") && URL.canParse(address, base) ? new URL(address, base).href : address,
    );
  }
  limitSpans(body);
  return childrenOf(body, isGrowing);
}

/** Browsers open anew in each paragraph what an earlier one has left open: fifty such elements fill a page of them. */
const mostForTag = 5;

interface MarkupOptions {
  readonly isGrowing: boolean;
  readonly base: string | undefined;
  /** Authors put addresses together from parts, with a slash at either end. */
  readonly isAuthored: boolean;
  /** Changes words, and no addresses. */
  readonly withNames: (words: string) => string;
}

function changeAddresses(body: Element, change: (address: string) => string): void {
  for (const element of body.querySelectorAll("a[href], img[src], video[src], audio[src], source[src]")) {
    const name = element.localName === "a" ? "href" : "src";
    element.setAttribute(name, change(element.getAttribute(name)!));
  }
}

/** In tables that anybody could read, large cells take no more places together. */
const mostSpanned = 2000;

/** Browsers lay out each place of a table: 200 cells that are as large as they can be take hours, and all memory. */
function limitSpans(body: Element): void {
  const cells = [...body.querySelectorAll<HTMLTableCellElement>("[colspan], [rowspan]")];
  // Without a number of rows a cell reaches to the end.
  const spanned = cells.reduce((sum, { colSpan, rowSpan }) => sum + colSpan * (rowSpan || mostSpanned), 0);
  if (spanned <= mostSpanned) return;
  for (const cell of cells) {
    cell.removeAttribute("colspan");
    cell.removeAttribute("rowspan");
  }
}

function childrenOf(parent: Element, isGrowing: boolean): ReactNode {
  const children = Array.from(parent.childNodes, (node) => {
    // Line ends stand between the elements of the markup, and mean nothing unless these are words.
    if (node instanceof Text) return isLineEnd(node.data) && !partsWords(node) ? null : wordsOf(node);
    return node instanceof HTMLElement ? lookingView(node, viewOf(node, isGrowing)) : null;
  });
  return children.length > 0 ? createElement(Fragment, null, ...children) : undefined;
}

function lookingView(element: HTMLElement, view: ReactNode): ReactNode {
  const look = view && lookOf(element);
  if (!look) return view;
  return (
    <AuthorLook look={look} isInline={wordElements.has(element.localName)}>
      {view}
    </AuthorLook>
  );
}

function wordsOf(node: Text): ReactNode {
  if (node.parentElement?.closest("code, kbd, samp")) return asCode(node.data);
  // Chinese has no blanks between its words, so none comes from the end of a line.
  const text = node.data.replaceAll(/(?<=[、-￯])\n(?=[、-￯])/g, "");
  return hasShortCode(text) ? <CodedText text={text} /> : text;
}

const isLineEnd = (text: string) => text.includes("\n") && !/\S/.test(text);

const wordElements = namesIn("a abbr b code em i img kbd mark small span strong sub sup u");

const partsWords = ({ previousSibling, nextSibling }: Text) =>
  [previousSibling, nextSibling].every((node) => node && wordElements.has(node.nodeName.toLowerCase()));

/** Drawn as they are, without any attribute but the name to which links lead. */
const plain = namesIn(
  "p h1 h2 h3 h4 h5 h6 hr br blockquote ul dl dt dd strong b em i u s del ins sub sup small mark kbd samp var cite q code caption figure figcaption details summary ruby rt rp thead tbody tfoot tr",
);
function viewOf(element: HTMLElement, isGrowing: boolean): ReactNode {
  const name = element.localName;
  if (name === "video" || name === "audio") return mediaView(element);
  if (name === "iframe") return embeddedVideo(element);
  if (cutElements.has(name)) return null;
  if (name === "pre") return codeView(element, isGrowing);
  if (name === formulaElement) {
    const { place, last } = element.dataset;
    return (
      <Formula source={element.textContent} isDisplayed={place === "displayed"} lastEquation={Number(last)} />
    );
  }
  // Signs have a reading above, and one below. With more of them around a word, browsers lay it out again for each.
  if (name === "ruby" && element.parentElement!.closest("ruby ruby")) return element.textContent;
  const children = childrenOf(element, isGrowing);
  // A list gets paragraphs when one of its items has a second one. The others must not change for that.
  const isFirstInItem = !element.previousElementSibling && element.parentElement?.localName === "li";
  if (name === "p" && isFirstInItem) return children;
  if (name === "p" && element.querySelector("img")) return <div>{children}</div>;
  // Chinese has no italics: it puts dots below what it stresses.
  if (name === "em" && /^\p{Script=Han}+$/u.test(element.textContent)) {
    return <em className={styles.dotted}>{children}</em>;
  }
  if (plain.has(name)) return createElement(name, element.id ? { "data-place": element.id } : null, children);
  switch (name) {
    case "a":
      return linkView(element, children);
    case "img":
      return pictureView(element);
    case "input":
      return taskMark(element);
    case "ol":
      return numberedList(element as HTMLOListElement, children);
    case "li":
      return (
        <li value={element.hasAttribute("value") ? (element as HTMLLIElement).value : undefined}>
          {children}
        </li>
      );
    case "table":
      return (
        <div className={styles.table}>
          <table>{children}</table>
        </div>
      );
    case "th":
    case "td": {
      const { align, colSpan, rowSpan, textContent } = element as HTMLTableCellElement;
      // A number stays with its unit. The table can be moved sideways.
      const className = textContent.length <= 12 ? styles.short : undefined;
      // The corner of a table heads nothing.
      return createElement(
        textContent ? name : "td",
        { align: align || undefined, colSpan, rowSpan, className },
        children,
      );
    }
  }
  if (!element.id) return children;
  return (
    <>
      <span data-place={element.id} />
      {children}
    </>
  );
}

/** A link to the web or to another place of the text, or such a place. */
function linkView(element: HTMLElement, children: ReactNode): ReactNode {
  const address = element.getAttribute("href");
  if (address?.startsWith("#")) {
    return <PlaceLink place={decodeUrlText(address.slice(1))}>{children}</PlaceLink>;
  }
  const place = element.id || element.getAttribute("name");
  if (!address && place) return <span data-place={place}>{children}</span>;
  return linkedVideo(element) ?? <WebLink url={address}>{children}</WebLink>;
}

/** Has room for its numbers: what stands out of a text is cut off. Two digits always have it. */
function numberedList({ start, children: items }: HTMLOListElement, children: ReactNode): ReactNode {
  const last = [...items].reduce((number, item) => (item as HTMLLIElement).value || number + 1, start - 1);
  const { length } = String(last);
  const paddingLeft = length > 2 ? `calc(${length}ch + 0.6em)` : undefined;
  return (
    <ol start={start} style={{ paddingLeft }}>
      {children}
    </ol>
  );
}

function codeView(element: HTMLElement, isGrowing: boolean): ReactNode {
  const { open } = element.dataset;
  // Written as markup, a block names its language as browsers' tools do.
  const { language = /\blanguage-([\w+-]+)/.exec(element.firstElementChild?.className ?? "")?.[1] ?? "" } =
    element.dataset;
  const code = { code: element.textContent, isOpen: isGrowing && open !== undefined };
  return language === "mermaid" ? <Diagram {...code} /> : <CodeBlock {...code} language={language} />;
}

/** A text can hold thousands of pictures or films, of which some need no click and others come with one. */
const mostAtOnce = 50;

const isOneOfMany = ({ ownerDocument, localName }: HTMLElement): boolean =>
  ownerDocument.getElementsByTagName(localName).length > mostAtOnce;

function pictureView(element: HTMLElement): ReactNode {
  const url = element.getAttribute("src");
  const alt = element.getAttribute("alt") ?? "";
  if (!url || !(url.startsWith("data:image/") || isWebAddress(url))) return alt;
  const [width, height] = ["width", "height"].map((name) => Number(element.getAttribute(name)) || undefined);
  return (
    <LoadOnClick address={url}>
      <WhenSeen isFarOff={isOneOfMany(element)} lines={1}>
        <TextPicture
          picture={{ url, alt, width, height }}
          isAmongWords={!(endsLine(element.previousSibling) && endsLine(element.nextSibling))}
          isInLink={element.closest("a") !== null}
        />
      </WhenSeen>
    </LoadOnClick>
  );
}

const VideoPlayer = lazyView(async () => (await import("../media/video-player")).VideoPlayer);

const playerLines = 14;

/** It plays when the user wants it, whatever the text asks for. */
function mediaView(element: HTMLElement): ReactNode {
  const url = [element, ...element.querySelectorAll("source")]
    .map((own) => own.getAttribute("src"))
    .find(Boolean);
  if (!url || !isWebAddress(url)) return null;
  const Player = element.localName === "audio" ? Sound : VideoPlayer;
  // What loads without a click is there when one comes near it.
  return (
    <LoadOnClick address={url} isPicture={false}>
      <WhenSeen isFarOff={!foreignPlace(url) || isOneOfMany(element)} lines={playerLines}>
        <Player address={url} />
      </WhenSeen>
    </LoadOnClick>
  );
}

const endsLine = (neighbour: ChildNode | null) => neighbour === null || neighbour.nodeName === "BR";

function taskMark(element: HTMLElement): ReactNode {
  if (element.getAttribute("type") !== "checkbox") return null;
  const isDone = element.hasAttribute("checked");
  const [task] = element.parentElement!.textContent.trim().split("\n", 1);
  return <input type="checkbox" className={styles.task} aria-label={task} checked={isDone} disabled />;
}
