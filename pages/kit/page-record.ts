import type { ComponentType } from "react";
import type { PageTextKey } from "#/texts/page-texts";

/** A page as its own room describes it. Its route, its frame and its entry in the side navigation are made from this. */
export interface PageRecord {
  /** Of `routes`. The side navigation leads to the first one. */
  readonly paths: readonly [string, ...string[]];
  readonly title: PageTextKey;
  /** Guests are asked to sign in, unless this is set. */
  readonly openToGuests?: boolean;
  /**
   * What shows the title: the bar of the chat's pages, that of an application, or that of a page which takes the whole
   * window. "own" leaves the bar to the page, and "alone" stands without a frame.
   */
  readonly layout: "chat" | "application" | "window" | "own" | "alone";
  readonly navigation?: {
    /** The pages around the chat come first, then those for longer work. */
    readonly group: "chat" | "work";
    readonly icon: string;
    /** The title, unless the entry is called otherwise. */
    readonly label?: PageTextKey;
  };
  readonly load: () => Promise<ComponentType>;
}
