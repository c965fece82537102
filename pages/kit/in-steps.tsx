import type { ReactNode } from "react";
import { WhenSeen } from "./when-seen";

interface InStepsProps<Item> {
  readonly items: readonly Item[];
  /** Gives each item its key. */
  readonly draw: (item: Item, index: number) => ReactNode;
  /** How high one probably is. */
  readonly lines?: number;
  /** Of an element around each further step, so that it costs nothing while it is out of sight. */
  readonly stepClass?: string | undefined;
  readonly from?: number;
}

const step = 100;

/** A list from outside, which may have any length: further items are drawn when one comes near them. */
export function InSteps<Item>({ items, draw, lines = 1, stepClass, from = 0 }: InStepsProps<Item>) {
  const to = from + step;
  const drawn = items.slice(from, to).map((item, place) => draw(item, from + place));
  return (
    <>
      {from > 0 && stepClass ? <div className={stepClass}>{drawn}</div> : drawn}
      {to < items.length && (
        <WhenSeen isFarOff lines={(items.length - to) * lines}>
          <InSteps items={items} draw={draw} lines={lines} stepClass={stepClass} from={to} />
        </WhenSeen>
      )}
    </>
  );
}
