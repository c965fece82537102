import type { ReactNode } from "react";
import type { SaveRequest } from "#/contracts/host/save-to";
import type { ReadCsv } from "./table/csv-file";

/** Something to look at. */
export interface Preview {
  readonly view: ReactNode;
  /** What the user gets who saves it. Some kinds are only for looking. */
  readonly download?: SaveRequest;
}

/** Where a preview stands, and what that place can do for it. */
export interface PreviewPlace {
  readonly kind: "answer" | "node";
  /** What several pictures from there are named after when they are saved. */
  readonly name?: string;
  /** Finds the address under which a page can load a "file://" address; by default it is the same. */
  readonly resolveFile?: (address: string) => string;
  /** Reads CSV files by their paths; by default these are addresses on the web. */
  readonly readCsv?: ReadCsv;
}

/** The place of one payload. */
export interface PayloadPlace extends PreviewPlace {
  /** When the payload was first shown. What is fetched for it must not be older, since files are written anew. */
  readonly firstShown: number;
}

/**
 * Makes a preview of the data of a payload. They come from models, tools and blocks and can have any shape: what isn't
 * of this kind has no preview.
 */
export type PreviewKind = (data: unknown, place: PayloadPlace) => Preview | undefined;
