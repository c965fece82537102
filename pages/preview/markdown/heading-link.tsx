import { type ReactNode, useRef } from "react";
import { decodeUrlText } from "#/base/url-path";
import styles from "./chat-markdown.module.css";

interface HeadingLinkProps {
  /** As addresses write it: "#how-it-works". */
  readonly heading: string;
  readonly children: ReactNode;
}

/** Leads to a heading of the same text. It has no address, which would lead the page away. */
export function HeadingLink({ heading, children }: HeadingLinkProps) {
  const link = useRef<HTMLAnchorElement>(null);
  const follow = () => findHeading(link.current!.closest(`.${styles.markdown}`)!, heading)?.scrollIntoView();
  return (
    <a
      ref={link}
      role="link"
      tabIndex={0}
      className={styles.inner}
      onClick={follow}
      onKeyDown={({ key }) => key === "Enter" && follow()}
    >
      {children}
    </a>
  );
}

/** Headings of the same words are told apart by a number: "#example-1". */
function findHeading(text: Element, wanted: string): Element | undefined {
  const headings = [...text.querySelectorAll("h1, h2, h3, h4, h5, h6")];
  const named = (name: string) =>
    headings.filter(({ textContent }) => lettersOf(textContent) === lettersOf(name));
  const [, name = "", number] = /^(.*)-(\d+)$/.exec(wanted) ?? [];
  return named(wanted)[0] ?? named(name)[Number(number)];
}

/** Which signs stay in an address, everybody knows differently. */
const lettersOf = (text: string) =>
  decodeUrlText(text)
    .toLowerCase()
    .replaceAll(/[^\p{L}\p{N}]/gu, "");
