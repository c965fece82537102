import type { ReactNode, SyntheticEvent } from "react";
import styles from "./chat-markdown.module.css";

interface PlaceLinkProps {
  /** The name of an anchor, or a heading as addresses write it: "how-it-works". */
  readonly place: string;
  readonly children: ReactNode;
}

/** Leads to another place of the same text. It has no address, which would lead the page away. */
export function PlaceLink({ place, children }: PlaceLinkProps) {
  const follow = ({ currentTarget: link }: SyntheticEvent) => {
    const target = findPlace(link.closest(`.${styles.markdown}`)!, place);
    for (let fold = target?.closest("details"); fold; fold = fold.parentElement!.closest("details")) {
      fold.open = true;
    }
    target?.scrollIntoView();
  };
  return (
    <a
      role="link"
      tabIndex={0}
      className={styles.inner}
      onClick={follow}
      onKeyDown={(event) => event.key === "Enter" && follow(event)}
    >
      {children}
    </a>
  );
}

/** Headings of the same words are told apart by a number: "#example-1". */
function findPlace(text: Element, wanted: string): Element | undefined {
  const anchors = [...text.querySelectorAll<HTMLElement>("[data-place]")];
  const headings = [...text.querySelectorAll("h1, h2, h3, h4, h5, h6")].map(
    (heading) => [lettersOf(heading.textContent), heading] as const,
  );
  const named = (name: string) => {
    const wantedLetters = lettersOf(name);
    return headings.flatMap(([letters, heading]) => (letters === wantedLetters ? [heading] : []));
  };
  const [, name = "", number] = /^(.*)-(\d+)$/.exec(wanted) ?? [];
  return (
    anchors.find(({ dataset }) => dataset["place"] === wanted) ??
    named(wanted)[0] ??
    named(name)[Number(number)]
  );
}

/** Which signs stay in an address, everybody knows differently. */
const lettersOf = (text: string) => text.toLowerCase().replaceAll(/[^\p{L}\p{N}]/gu, "");
