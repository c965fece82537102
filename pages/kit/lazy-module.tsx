import { type ComponentType, type ReactNode, useEffect, useEffectEvent } from "react";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { singleFlight } from "#/base/single-flight";
import { toast } from "./toast";
import { useTranslate } from "./use-translate";
import { useValue } from "./use-value";

/**
 * A module that is loaded when a view first needs it. The hook answers nothing until it is there, and then at once for
 * every later view. One that couldn't be loaded is tried again by the next view.
 */
export function lazyModule<Module>(
  load: () => Promise<Module>,
): (isNeeded?: boolean, onFailure?: () => void) => Module | undefined {
  const module$ = cell<Module | undefined>(undefined);
  const fill = singleFlight(async () => module$.set(await load()));
  return function useModule(isNeeded = true, onFailure = noop) {
    const module = useValue(module$);
    const isMissing = isNeeded && !module;
    const fail = useEffectEvent(onFailure);
    useEffect(() => {
      if (!isMissing) return;
      fill().catch((error: unknown) => {
        console.error("[pages] a module didn't load", error);
        fail();
      });
    }, [isMissing]);
    return module;
  };
}

/** A view that is loaded when it is first shown. Until it is there, `place` stands for it. */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  place: ReactNode = null,
): ComponentType<Props> {
  const useView = lazyModule(load);
  return function LazyView(props: Props) {
    const t = useTranslate();
    // Somebody may have clicked to see it.
    const View = useView(true, () => toast.error(t("errorMessage.notLoaded"), { key: "not-loaded" }));
    return View ? <View {...props} /> : place;
  };
}
