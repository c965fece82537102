/*
 * Shows which executor a task block has and, for Python and Node.js, the options of its script:
 * entry, function and spawn. The rows read the options from the executor cell and write back a
 * whole new executor, with one option or the name replaced and the rest kept. Other executors get
 * a single row with their name, and nothing to edit.
 */
import { useState } from "react";
import { posixPath } from "#/base/posix-path";
import { fieldsOf } from "#/base/read-fields";
import { executorOptions } from "#/pages/designer/core/executors";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { DesignerCheckbox } from "#/pages/designer/kit/designer-checkbox";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { ScriptExecutor } from "#/pages/flow/model/handle-definition";
import type { TaskBlockMeta } from "#/pages/flow/model/package/task-block-meta";
import { useValue } from "#/pages/kit/use-value";
import { SettingsRow } from "./settings-row";

type ExecutorField = TaskBlockMeta["manifest"]["$$"]["executor"];

/**
 * Labels for executors that can't be chosen here. A name that is neither in executorOptions nor in
 * this table is shown as it is written.
 */
const others: Readonly<Record<string, string>> = { shell: "Shell", connector: "Connector" };

interface ExecutorRowsProps {
  readonly executor$: ExecutorField;
  readonly editable: boolean;
  readonly onOpenScript: () => void;
}

/** What runs a script, and how. */
export function ExecutorRows({ executor$, editable, onOpenScript }: ExecutorRowsProps) {
  const words = useDesignerTexts();
  const executor = useValue(executor$);
  // Decides three things at once: whether the name is a select or plain text, whether the option
  // rows are there, and whether the name row is the last one.
  const runsScript = executor?.name === "python" || executor?.name === "nodejs";
  // The options come from a manifest and may hold values of any type, or be missing along with the
  // executor. So they are read as loose fields, and each use below checks the type itself.
  const options = fieldsOf(fieldsOf(executor).options);
  const label = words("blockEditor.executor.name");
  // Sets one option and leaves the others alone. An empty text removes the key: clearing function
  // in { entry: "main.py", function: "run" } leaves { entry: "main.py" }. A false is no empty
  // text, so turning spawn off stores spawn: false. The executor is surely there, because the rows
  // that call this are only drawn when runsScript is true.
  const setOption = (key: string, value: string | boolean) => {
    const { [key]: _former, ...rest } = options;
    const next = { ...executor!, options: value === "" ? rest : { ...rest, [key]: value } };
    executor$.set(next as typeof executor);
  };
  // Anything but a text counts as unset, so a number in the manifest shows the placeholder and is
  // replaced only when somebody commits a text.
  const text = (key: string) => (typeof options[key] === "string" ? options[key] : undefined);
  return (
    <>
      <SettingsRow
        label={label}
        field="executor.name"
        isLast={!runsScript}
        value={
          runsScript && editable ? (
            <DesignerSelect
              aria-label={label}
              options={executorOptions}
              value={executor.name as ScriptExecutor}
              onChange={(name) => executor$.set({ ...executor, name } as typeof executor)}
            />
          ) : (
            (executorOptions.find(({ value }) => value === executor?.name)?.label ??
            others[executor?.name ?? ""] ??
            executor?.name)
          )
        }
      />
      {runsScript && (
        <>
          <EntryRow
            entry={text("entry")}
            editable={editable}
            onChange={(entry) => setOption("entry", entry)}
            onOpen={onOpenScript}
          />
          <SettingsRow
            label={words("blockEditor.executor.function")}
            field="executor.options.function"
            value={
              <DesignerInput
                aria-label={words("blockEditor.executor.function")}
                placeholder={words("inputHandleEditor.unset")}
                value={text("function")}
                readOnly={!editable}
                onCommit={(name) => setOption("function", name)}
              />
            }
          />
          <SettingsRow
            isLast
            label={words("blockEditor.executor.spawn")}
            field="executor.options.spawn"
            help={words("blockEditor.executor.spawnIntro")}
            value={
              <DesignerCheckbox
                compact
                label={words("blockEditor.executor.spawn")}
                checked={options["spawn"] === true}
                disabled={!editable}
                onChange={(isOn) => setOption("spawn", isOn)}
              />
            }
          />
        </>
      )}
    </>
  );
}

/**
 * An entry that is undefined or empty leaves the button disabled, with the text for unset on it.
 */
interface EntryRowProps {
  readonly entry: string | undefined;
  readonly editable: boolean;
  readonly onChange: (entry: string) => void;
  readonly onOpen: () => void;
}

/** The script, to open, or to name another one. */
function EntryRow({ entry, editable, onChange, onOpen }: EntryRowProps) {
  const words = useDesignerTexts();
  // Switches the value between a button that opens the script and an input for its path. The edit
  // action is the only way into the input, and is there only if the block is editable, so a locked
  // row stays a button. Leaving the input brings the button back. Committing an empty path goes to
  // setOption, which removes the entry.
  const [isNaming, setNaming] = useState(false);
  const label = words("blockEditor.executor.entry");
  const unset = words("inputHandleEditor.unset");
  return (
    <SettingsRow
      label={label}
      field="executor.options.entry"
      value={
        isNaming ? (
          <DesignerInput
            autoFocus
            aria-label={label}
            placeholder={unset}
            value={entry}
            onCommit={onChange}
            onBlur={() => setNaming(false)}
          />
        ) : (
          <DesignerButton title={entry} disabled={!entry} onClick={onOpen}>
            {entry ? posixPath.basename(entry) : unset}
          </DesignerButton>
        )
      }
      {...(editable && {
        actions: [{ title: words("edit"), icon: "i-codicon:edit", onClick: () => setNaming(!isNaming) }],
      })}
    />
  );
}
