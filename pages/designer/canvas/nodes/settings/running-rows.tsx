/*
 * Shows the timeout and, where there is a cell for it, the progress weight. Both rows write
 * straight into the cells they are given.
 */
import type { Writable } from "#/base/cell";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { NumberSetting } from "./number-setting";
import { SettingsRow } from "./settings-row";

interface RunningRowsProps {
  /**
   * May be 0, as its row sets a minimum of 0, whereas the weight starts at 1.
   */
  readonly timeout$: Writable<number | undefined>;
  /** How much the node counts in the progress of its flow. A block by itself has none. */
  readonly weight$?: Writable<number | undefined>;
  readonly editable: boolean;
}

/** How something is run. */
export function RunningRows({ timeout$, weight$, editable }: RunningRowsProps) {
  const words = useDesignerTexts();
  const [timeout, weight] = [
    words("blockEditor.runningConfig.timeout"),
    words("blockEditor.runningConfig.progressWeight"),
  ];
  // Without `weight$` the timeout row is the last one and must say so. The 100 bounds only the
  // weight's steps, not what is typed.
  return (
    <>
      <SettingsRow
        label={timeout}
        field="timeout"
        isLast={!weight$}
        value={
          <>
            <NumberSetting label={timeout} number$={timeout$} min={0} readOnly={!editable} />
            {words("ms")}
          </>
        }
      />
      {weight$ && (
        <SettingsRow
          isLast
          label={weight}
          field="progress_weight"
          value={
            <NumberSetting label={weight} number$={weight$} min={1} stepsTo={100} readOnly={!editable} />
          }
        />
      )}
    </>
  );
}
