/*
 * Draws up to two rows for a variable: whether it is serialized for the cache, and which executor
 * it belongs to. Each row exists only if `source` brings the cell for it, and edits go straight
 * into that cell. The two are locked differently: the cache row only for the role "guest",
 * whatever `disabled` says, the executor row by `disabled`.
 */
import type { Readable, Writable } from "#/base/cell";
import { asBuiltinExecutor, executorOptions } from "#/pages/designer/core/executors";
import { BooleanEntry } from "#/pages/designer/handles/values/boolean-entry";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { absent$, no$ } from "#/pages/flow/handles/handle-source";
import { useValue } from "#/pages/kit/use-value";
import type { SettingsProps } from "./settings-props";

type Source = SettingsProps["source"];

/**
 * Tells TypeSettings whether a variable can be expanded, by the same cells that VariableSettings
 * draws rows for. It tests that a cell is there, not what it holds, so a cell with the value
 * `false` counts. Without a source the answer is `false`.
 */
export function hasVariableSettings(source: Source): boolean {
  return Boolean(source?.serializeForCache$ ?? executorCellOf(source));
}

/** The language of the script that a variable belongs to can be chosen where its block doesn't tell it. */
function executorCellOf(source: Source): Writable<string | undefined> | undefined {
  // The type says only that the cell can be read, so looking for `set` at run time decides whether
  // it can be written too. A cell without it is treated as missing, and its row isn't drawn.
  const executor$: Readable<string | undefined> | undefined = source?.executorName$;
  return executor$ && "set" in executor$ ? (executor$ as Writable<string | undefined>) : undefined;
}

/** How a variable goes from one script to another. */
export function VariableSettings({ source, level, disabled }: SettingsProps) {
  const words = useDesignerTexts();
  const serializes$ = source?.serializeForCache$;
  const executor$ = executorCellOf(source);
  // Hooks have to run in the same order at each render, so a missing cell is replaced by a
  // constant one instead of skipping the call. The replaced values never show, since the rows
  // below test the cells themselves.
  const serializes = useValue(serializes$ ?? no$);
  const executor = useValue(executor$ ?? absent$);
  const executorLabel = words("inputHandleEditor.widget.variable.executorName");
  return (
    <>
      {serializes$ && (
        <HandleRow
          level={siblingLevel(level, !executor$)}
          isLast={!executor$}
          name={
            <DesignerLabel
              title="serialize_for_cache"
              help={words("inputHandleEditor.widget.variable.serializeForCacheHelp")}
            >
              {words("inputHandleEditor.widget.variable.serializeForCache")}
            </DesignerLabel>
          }
          value={
            // A choice of the node, not of the definition.
            <BooleanEntry
              value={serializes}
              disabled={source?.role === "guest"}
              onChange={(isOn) => serializes$.set(isOn)}
            />
          }
        />
      )}
      {executor$ && (
        <HandleRow
          level={level}
          name={<DesignerLabel title="executor_name">{executorLabel}</DesignerLabel>}
          value={
            <DesignerSelect
              aria-label={executorLabel}
              options={executorOptions}
              value={executor}
              placeholder={words("inputHandleEditor.unset")}
              danger={executor !== undefined && !asBuiltinExecutor(executor)}
              disabled={disabled}
              onChange={(next) => executor$.set(next)}
            />
          }
        />
      )}
    </>
  );
}
