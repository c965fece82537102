import { useCallback, useEffect, useMemo, useState } from "react";
import type { Writable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { type InputFaults, inputFaults } from "./input-fault";
import {
  type EnteredValues,
  enteredValueOf,
  inputsOf,
  type InputValues,
  keptValueOf,
  proposedValueOf,
  type RunnableBlock,
  shownFromStart,
} from "./input-values";
import { schemaChecksOf } from "./validate-handle-value";

/** Changes an input. It gets what is there by then: files that are uploaded together arrive one by one. */
export type EditInput = (def: InputHandleDef, change: (current: unknown) => unknown) => void;

const checkAfterMs = 100;

/** Holds what people enter for a run. What they leave alone follows the block while it is being edited. */
export function useRunForm(
  blockInfo: RunnableBlock,
  initialValues: InputValues | undefined,
  entered$: Writable<EnteredValues>,
) {
  const { blockName } = blockInfo;
  const [begun] = useState(() => ({ values: initialValues, at: Date.now() }));
  const entered = useValue(entered$);
  const [isWhole, setWhole] = useState(false);

  const startOf = useCallback(
    (def: InputHandleDef) => {
      const value = begun.values
        ? keptValueOf(begun.values, def, blockName, begun.at)
        : proposedValueOf(def, blockName, begun.at);
      return shownFromStart(value, def, begun.at);
    },
    [begun, blockName],
  );
  const edit = useCallback<EditInput>(
    (def, change) => {
      const { handle } = def;
      const former = entered$.peek();
      const current = former.has(handle) ? former.get(handle) : startOf(def);
      entered$.set(new Map(former).set(handle, enteredValueOf(def, change(current))));
    },
    [entered$, startOf],
  );

  const defs = useMemo(() => inputsOf(blockInfo), [blockInfo]);
  const values = useMemo<InputValues>(() => {
    const all = defs.map((def) => {
      const { handle } = def;
      return [handle, entered.has(handle) ? entered.get(handle) : startOf(def)] as const;
    });
    return Object.fromEntries(all.filter(([, value]) => value !== undefined));
  }, [defs, entered, startOf]);
  const { faults, showAll } = useInputFaults(defs, values, isWhole ? undefined : entered);

  /** Answers whether all fits. From then on every fault shows, also of what nobody has touched. */
  const finish = useCallback(async () => {
    setWhole(true);
    return (await showAll()).size === 0;
  }, [showAll]);

  return { values, edit, faults, finish };
}

/** Looks for faults a moment after each change. Only those of what has been entered by then show, or else all. */
function useInputFaults(
  defs: readonly InputHandleDef[],
  values: InputValues,
  entered: EnteredValues | undefined,
) {
  const t = useTranslate();
  const language = useLanguage();
  const checks = schemaChecksOf(useWebStore());
  const [faults, setFaults] = useState<InputFaults>(new Map());
  const find = useCallback(
    () => inputFaults(defs, values, { t, language, checks }),
    [defs, values, t, language, checks],
  );
  const show = (found: InputFaults) =>
    setFaults((former) => (deepEqual([...former], [...found]) ? former : found));

  useEffect(() => {
    let isNewest = true;
    const timer = setTimeout(async () => {
      const found = await find();
      if (isNewest) show(entered ? new Map([...found].filter(([handle]) => entered.has(handle))) : found);
    }, checkAfterMs);
    return () => {
      isNewest = false;
      clearTimeout(timer);
    };
  }, [find, entered]);
  const showAll = useCallback(async () => {
    const found = await find();
    show(found);
    return found;
  }, [find]);
  return { faults, showAll };
}
