/*
 * Shows two switches for flags of a block, each reading and writing its own cell. Nothing is kept
 * here, so a change made elsewhere shows up at once.
 */
import type { Writable } from "#/base/cell";
import { ToggleSwitch } from "#/pages/designer/kit/toggle-switch";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { SettingsRow } from "./settings-row";

interface SharingRowsProps {
  /**
   * Undefined means that the flag isn't set, which the switches show like false: a block without
   * `private` reads as public. Switching writes a plain true or false and never undefined, so a
   * flag switched on and off again stays in its cell as false.
   */
  readonly fields: Readonly<Record<"private" | "long_running", Writable<boolean | undefined>>>;
  readonly editable: boolean;
}

/** What a block lets others know of it. */
export function SharingRows({ fields, editable }: SharingRowsProps) {
  const words = useDesignerTexts();
  return (
    <>
      <SettingsRow
        label={words("blockEditor.privateField")}
        field="private"
        help={words("blockEditor.privateHelp")}
        value={
          <ToggleSwitch
            checked={useValue(fields.private) === true}
            label={{ true: words("blockEditor.private"), false: words("blockEditor.public") }}
            disabled={!editable}
            onChange={(isPrivate) => fields.private.set(isPrivate)}
          />
        }
      />
      <SettingsRow
        label={words("blockEditor.longRunningField")}
        field="long_running"
        help={words("blockEditor.longRunningHelp")}
        value={
          <ToggleSwitch
            checked={useValue(fields.long_running) === true}
            label={{ true: words("blockEditor.longRunning"), false: words("blockEditor.notLongRunning") }}
            disabled={!editable}
            onChange={(isLong) => fields.long_running.set(isLong)}
          />
        }
      />
    </>
  );
}
