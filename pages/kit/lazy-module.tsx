import { type ComponentType, type ReactNode, useEffect } from "react";
import { cell } from "#/base/cell";
import { singleFlight } from "#/base/single-flight";
import { useValue } from "./use-value";

/**
 * A module that is loaded when a view first needs it. The hook answers nothing until it is there, and then at once for
 * every later view. One that couldn't be loaded is tried again by the next view.
 */
export function lazyModule<Module>(load: () => Promise<Module>): (isNeeded?: boolean) => Module | undefined {
  const module$ = cell<Module | undefined>(undefined);
  const fill = singleFlight(async () => module$.set(await load()));
  return function useModule(isNeeded = true) {
    const module = useValue(module$);
    const isMissing = isNeeded && !module;
    useEffect(() => {
      if (isMissing) fill().catch((error: unknown) => console.error("[pages] a module didn't load", error));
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
    const View = useView();
    return View ? <View {...props} /> : place;
  };
}
