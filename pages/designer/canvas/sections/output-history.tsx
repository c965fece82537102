/*
 * Shows one result of a node at a time, with one select for the output and one for the result.
 * Both write to a single choice, and what shows is worked out from it and the entries on each
 * render. With no result picked, the view moves on to the newest as entries arrive. Picking an
 * output goes through chooseOutput, which lets go of a picked result that lacks it.
 */
import { useState } from "react";
import type { OutputHistoryEntry } from "#/pages/designer/core/run/node-run";
import { useHandleEditor } from "#/pages/designer/handles/handle-editor-context";
import { ContentBox } from "#/pages/designer/kit/content-box";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { InSteps } from "#/pages/kit/in-steps";
import { JsonViewer } from "#/pages/preview/json/json-viewer";
import { anyOutput, chooseOutput, chosenEntry, entriesWith, outputNames } from "./output-choice";
import styles from "./output-history.module.css";

const icons = {
  output: "i-carbon:port-output",
  outputs: "i-carbon:port-output",
  finished: "i-lets-icons:done-ring-round",
} as const;

const isOutermost = (level: number) => level < 1;

/** What a node has given in the run that is shown, one result after the other. */
export function OutputHistory({ entries }: { readonly entries: readonly OutputHistoryEntry[] }) {
  const words = useDesignerTexts();
  const { openVault } = useHandleEditor();
  const [choice, setChoice] = useState(anyOutput);
  const shown = chosenEntry(entries, choice);
  const listed = entriesWith(entries, choice.handle);
  const latest = listed.at(-1);
  // Numbers count within the filtered list, not the whole history. If results 2 and 3 of three
  // hold the output, they are called 1 and 2. The numbers are given before the list is reversed
  // for the select, so the newest comes first and keeps the highest.
  const numbered = listed.map(({ id, type }, index) => ({
    value: id,
    label: words("handleEditor.outputHistory.nth", { n: index + 1 }),
    icon: icons[type],
  }));
  // The empty value stands for no picked id and is turned back into undefined on change. The list
  // can be empty when no entry holds the chosen output, hence the icon to fall back on.
  const newest = {
    value: "",
    label: words("handleEditor.outputHistory.latest"),
    icon: icons[latest?.type ?? "output"],
  };
  // Empty when nothing is shown, so draw, which relies on shown being there, has no items to run
  // on.
  const values = Object.entries(shown?.values ?? {});
  return (
    <div className={styles.history}>
      <header className={styles.head}>
        {words("handleEditor.handle")}:
        <DesignerSelect
          aria-label={words("handleEditor.handle")}
          options={[
            { value: "", label: words("handleEditor.outputHistory.all") },
            ...outputNames(entries).map((name) => ({ value: name, label: name })),
          ]}
          value={choice.handle ?? ""}
          onChange={(handle) => setChoice(chooseOutput(entries, choice, handle || undefined))}
        />
        <DesignerSelect
          className={styles.entry!}
          aria-label={words("handleEditor.history")}
          options={[newest, ...numbered.toReversed()]}
          value={choice.entryId ?? ""}
          onChange={(id) => setChoice({ ...choice, entryId: id || undefined })}
        />
      </header>
      <ContentBox maxHeight={150}>
        {values.length === 0 && words("handleEditor.outputHistory.empty")}
        <InSteps
          holdsLists
          items={values}
          draw={([name, value]) => (
            <div key={`${shown!.id}:${name}`} className={styles.value}>
              <i className={icons.output} role="img" aria-label={words("handleEditor.handle")} /> {name}:
              <JsonViewer
                data={value}
                shouldExpandNode={isOutermost}
                {...(openVault && { onZVTagClick: openVault })}
              />
            </div>
          )}
        />
      </ContentBox>
    </div>
  );
}
