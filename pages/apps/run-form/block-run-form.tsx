import { useCallback, useEffect, useRef, useState } from "react";
import type { Writable } from "#/base/cell";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { Button } from "#/pages/kit/button";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { GroupedInputFields } from "./grouped-input-fields";
import { InputField } from "./input-field";
import { InputMenu } from "./input-menu";
import {
  type EnteredValues,
  type InputValues,
  type RunnableBlock,
  shownFromStart,
  valueOf,
} from "./input-values";
import { uploadsInto } from "./paths/use-input-uploads";
import { useRunForm } from "./use-run-form";
import styles from "./block-run-form.module.css";

interface BlockRunFormProps {
  /** It may change while the form is open: what has been entered stays. */
  readonly blockInfo: RunnableBlock;
  /** What the inputs begin with, in place of what the block proposes. Later changes only count for "Reset to default". */
  readonly initialValues?: InputValues | undefined;
  /** Keeps what has been entered when the form closes. */
  readonly entered$: Writable<EnteredValues>;
  /** How much of a run is done, from 0 to 100. While there is any, nothing can be entered. */
  readonly progress?: number | undefined;
  /**
   * Gets values that fit. Those that name cloud files do so for good: pass them through `readableInputs` for the run
   * itself, and remember them as they are. The form is busy until it answers, and says what went wrong.
   */
  readonly run: (values: InputValues) => unknown;
  /** Adds a menu to each input, with which people choose what is remembered. */
  readonly memory?: InputMemory | undefined;
}

interface InputMemory {
  /** The names of inputs whose values aren't remembered. */
  readonly forgotten: readonly string[];
  readonly onForget: (handle: string, isForgotten: boolean) => void;
}

/** Asks for what a block needs, and runs it. */
export function BlockRunForm(props: BlockRunFormProps) {
  const { blockInfo, initialValues, entered$, progress, run, memory } = props;
  const t = useTranslate();
  const element = useRef<HTMLFormElement>(null);
  const submitting = useAction();
  const { values, edit, faults, finish } = useRunForm(blockInfo, initialValues, entered$);
  const [uploading, setUploading] = useState<ReadonlySet<string>>(new Set());
  const uploadsOf = useCallback((handle: string) => uploadsInto(entered$, handle), [entered$]);
  const [refusals, setRefusals] = useState(0);
  const isRunning = progress !== undefined;

  const wait = useCallback((handle: string, isWaiting: boolean) => {
    setUploading((former) => {
      if (former.has(handle) === isWaiting) return former;
      const next = new Set(former);
      if (isWaiting) next.add(handle);
      else next.delete(handle);
      return next;
    });
  }, []);

  async function submit(): Promise<void> {
    if (await finish()) await run(values);
    else setRefusals((count) => count + 1);
  }
  // By then the faults are marked, however long that has taken.
  useEffect(() => {
    if (refusals > 0) showFirstFault(element.current);
  }, [refusals]);

  function renderInput(def: InputHandleDef) {
    const { handle } = def;
    return (
      <div key={handle} className={styles.input}>
        <InputField
          def={def}
          value={valueOf(values, handle)}
          fault={faults.get(handle)}
          disabled={isRunning}
          uploadsOf={uploadsOf}
          onEdit={edit}
          onWait={wait}
        />
        {memory && (
          <InputMenu
            isForgotten={memory.forgotten.includes(handle)}
            disabled={isRunning}
            onForget={(isForgotten) => memory.onForget(handle, isForgotten)}
            onReset={() =>
              edit(def, () => shownFromStart(valueOf(initialValues ?? {}, handle) ?? def.value, def))
            }
            onClear={() => edit(def, () => undefined)}
          />
        )}
      </div>
    );
  }

  return (
    <form
      ref={element}
      noValidate
      autoComplete="off"
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        void submitting.run(submit);
      }}
    >
      <div className={styles.inputs}>
        <GroupedInputFields
          inputHandleDefs={blockInfo.inputHandleDefs}
          initialValues={initialValues}
          renderInput={renderInput}
          errorFields={faults}
          groupLabel={(group) => (memory ? group : `${group} ${t("webIde.groupSettings")}`)}
        />
      </div>
      <footer className={styles.foot}>
        <Button
          type="submit"
          variant="primary"
          icon="i-hugeicons:play"
          className={styles.run}
          busy={isRunning || submitting.isBusy}
          disabled={faults.size > 0 || uploading.size > 0}
        >
          {t("applets.run")}
        </Button>
      </footer>
    </form>
  );
}

/** Also where its group is folded. */
function showFirstFault(form: HTMLFormElement | null): void {
  const control = form?.querySelector<HTMLElement>("[aria-invalid]");
  const group = control?.closest("details");
  if (group) group.open = true;
  const focusable = "button, input, textarea";
  (control?.matches(focusable) ? control : control?.querySelector<HTMLElement>(focusable))?.focus();
}
