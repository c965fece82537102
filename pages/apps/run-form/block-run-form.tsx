import type { ReactNode } from "react";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { type InputValues, inputsOf, type RunnableBlock } from "./input-values";

interface BlockRunFormProps {
  /** It may change while the form is open: what has been entered stays. */
  readonly blockInfo: RunnableBlock;
  /** What the inputs begin with, in place of what the block proposes. Later changes only count for "Reset to default". */
  readonly initialValues?: InputValues | undefined;
  /** How much of a run is done, from 0 to 100. While there is any, nothing can be entered. */
  readonly progress?: number | undefined;
  /**
   * Gets values that fit. Those that name cloud files do so for good: pass them through `readableInputs` for the run
   * itself, and remember them as they are. The form is busy until it answers, and says what went wrong.
   */
  readonly run: (values: InputValues) => unknown;
  /** Adds a menu to each input, with which people choose what is remembered. */
  readonly memory?: InputMemory;
  /** Takes the place of "Run" during a run. */
  readonly onStop?: (() => void) | undefined;
  /** Buttons that stand before "Run". */
  readonly actions?: ReactNode;
}

interface InputMemory {
  /** The names of inputs whose values aren't remembered. */
  readonly forgotten: readonly string[];
  readonly onForget: (handle: string, isForgotten: boolean) => void;
}

/** Asks for what a block needs, and runs it. */
export function BlockRunForm({ blockInfo, initialValues = {}, progress, run, actions }: BlockRunFormProps) {
  const t = useTranslate();
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        run(initialValues);
      }}
    >
      {inputsOf(blockInfo).map(({ handle }) => handle)}
      {actions}
      <Button type="submit" variant="primary" busy={progress !== undefined}>
        {t("applets.run")}
      </Button>
    </form>
  );
}
