import { createContext, type ReactNode, use } from "react";
import { mostInField } from "#/base/foreign-text/field-weight";
import { WhenSeen } from "./when-seen";

interface InStepsProps<Item> {
  readonly items: readonly Item[];
  /** Gives each item its key. */
  readonly draw: (item: Item, index: number) => ReactNode;
  /** How high one probably is. */
  readonly lines?: number;
  /** How many are drawn at a time: fewer of what takes long. */
  readonly step?: number;
  /** How long one takes to draw, told in letters: of long texts, too, there are fewer at a time. */
  readonly weightOf?: (item: Item) => number;
  /** Of an element around each further step, so that it costs nothing while it is out of sight. */
  readonly stepClass?: string | undefined;
  /** The place of one that has to be there, wherever one is. */
  readonly needed?: number | undefined;
  /** Each item draws lists of its own with it: a hundred times a hundred is more than anybody sees. */
  readonly holdsLists?: boolean;
  readonly from?: number;
}

/** How many lists are drawn at once, this one with them. */
const ListsAtOnceContext = createContext(1);

/** What one of the lists that are drawn together may draw at once: all that it could alone, unless there are many. */
export const useShareOfLists = (most: number) => Math.ceil(most / Math.max(1, use(ListsAtOnceContext) / 10));

/** A list from outside, which may have any length: further items are drawn when one comes near them. */
export function InSteps<Item>({ from = 0, ...props }: InStepsProps<Item>) {
  const share = useShareOfLists(100);
  const { items, draw, lines = 1, step = share, weightOf, stepClass, needed = 0, holdsLists = false } = props;
  const to = from + (weightOf ? countAtOnce(items.slice(from, from + step), weightOf) : step);
  const drawn = items.slice(from, to).map((item, place) => draw(item, from + place));
  const shown = holdsLists ? <ListsAtOnceContext value={drawn.length}>{drawn}</ListsAtOnceContext> : drawn;
  return (
    <>
      {from > 0 && stepClass ? <div className={stepClass}>{shown}</div> : shown}
      {to < items.length && (
        <WhenSeen isFarOff={needed < to} lines={(items.length - to) * lines}>
          <InSteps {...props} from={to} />
        </WhenSeen>
      )}
    </>
  );
}

function countAtOnce<Item>(items: readonly Item[], weightOf: (item: Item) => number): number {
  let weight = 0;
  const end = items.findIndex((item) => (weight += weightOf(item)) > mostInField);
  return end < 0 ? items.length : end + 1;
}
