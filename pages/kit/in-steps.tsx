import type { ReactNode } from "react";
import { WhenSeen } from "./when-seen";

interface InStepsProps<Item> {
  readonly items: readonly Item[];
  /** Gives each item its key. */
  readonly draw: (item: Item, index: number) => ReactNode;
  /** How high one probably is. */
  readonly lines?: number;
  /** How many are drawn at a time: fewer of what takes long. */
  readonly step?: number;
  /** Of an element around each further step, so that it costs nothing while it is out of sight. */
  readonly stepClass?: string | undefined;
  /** The place of one that has to be there, wherever one is. */
  readonly needed?: number | undefined;
  readonly from?: number;
}

/** A list from outside, which may have any length: further items are drawn when one comes near them. */
export function InSteps<Item>({ from = 0, ...props }: InStepsProps<Item>) {
  const { items, draw, lines = 1, step = 100, stepClass, needed = 0 } = props;
  const to = from + step;
  const drawn = items.slice(from, to).map((item, place) => draw(item, from + place));
  return (
    <>
      {from > 0 && stepClass ? <div className={stepClass}>{drawn}</div> : drawn}
      {to < items.length && (
        <WhenSeen isFarOff={needed < to} lines={(items.length - to) * lines}>
          <InSteps {...props} from={to} />
        </WhenSeen>
      )}
    </>
  );
}
