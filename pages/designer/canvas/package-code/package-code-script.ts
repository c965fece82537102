interface CodeStart {
  readonly code: string;
  /** The default one without a name. */
  readonly exportName: string | undefined;
  readonly fields: Readonly<Record<string, unknown>>;
  /** Values that both sides change, by the names under which the code finds them. */
  readonly cells: Readonly<Record<string, unknown>>;
}

/** What the page asks for. */
export type CodeOrder =
  | CodeStart
  | { readonly cell: string; readonly value: unknown }
  | { readonly pressed: string }
  | { readonly resource: number; readonly uri: string; readonly url: string | undefined };

export interface CodeAction {
  readonly type: string;
  readonly title?: string;
}

/** What the page hears. */
export type CodeNews =
  | { readonly kind: "cell"; readonly cell: string; readonly value: unknown }
  | { readonly kind: "actions"; readonly actions: readonly CodeAction[] }
  | { readonly kind: "resource"; readonly resource: number; readonly uri: string }
  | { readonly kind: "failed"; readonly reason: string };

type Listener = (value: unknown) => void;

/**
 * Runs in the frame, before the code of a package, and gives it what it works with. Its text is sent there, so it may use
 * nothing from outside itself.
 */
export function servePackageCode(load: (address: string) => Promise<Record<string, unknown>>): void {
  const tell = (news: CodeNews) => top!.postMessage(news, "*");
  const followers = new Map<string, Listener>();
  const resources: PromiseWithResolvers<string>[] = [];
  let actions: readonly (CodeAction & { readonly onClick?: () => void })[] = [];

  addEventListener("message", ({ source, data: order }: MessageEvent<CodeOrder>) => {
    if (source !== top) return;
    if ("code" in order) {
      start(order).catch((error: unknown) => tell({ kind: "failed", reason: String(error) }));
    } else if ("cell" in order) followers.get(order.cell)?.(order.value);
    else if ("pressed" in order) actions.find(({ type }) => type === order.pressed)?.onClick?.();
    else if ("resource" in order) {
      const { resolve, reject } = resources[order.resource]!;
      if (order.url === undefined) reject(new Error(`Cannot resolve static resource: ${order.uri}`));
      else resolve(order.url);
    }
  });

  async function start({ code, exportName = "default", fields, cells }: CodeStart) {
    const module = await load(URL.createObjectURL(new Blob([code], { type: "text/javascript" })));
    const context = { ...fields, ...surroundings() } as Record<string, unknown>;
    for (const [name, value] of Object.entries(cells)) {
      const [field, inner] = name.split(".") as [string, string?];
      const made = makeCell(name, value);
      if (inner) context[field] = { ...(context[field] as object), [inner]: made };
      else context[field] = made;
    }
    const place = document.body.appendChild(document.createElement("div"));
    const found = module[exportName] as { setup?: unknown } | undefined;
    const draw = typeof found === "function" ? found : found?.setup;
    if (typeof draw !== "function") throw new Error(`InputRenderer not found: ${exportName}`);
    await draw.call(found, place, context);
  }

  function surroundings() {
    return {
      events: makeEvents(),
      dispose: { add: (disposable: unknown) => disposable },
      // For what runs beside the designer on other machines, and here nowhere.
      sendServiceMessage() {},
      postMessage() {},
      registerActions(next: typeof actions) {
        actions = next.filter(({ type }, index) => next.findIndex((each) => each.type === type) === index);
        tell({ kind: "actions", actions: actions.map(({ type, title }) => ({ type, title })) });
      },
      resolveStaticResource(uri: string) {
        const answer = Promise.withResolvers<string>();
        tell({ kind: "resource", resource: resources.push(answer) - 1, uri: String(uri) });
        return answer.promise;
      },
    };
  }

  function makeEvents() {
    const listeners = new Map<string, Set<Listener>>();
    const off = (name: string, listener: Listener) => void listeners.get(name)?.delete(listener);
    const on = (name: string, listener: Listener) => {
      listeners.set(name, (listeners.get(name) ?? new Set<Listener>()).add(listener));
      return () => off(name, listener);
    };
    const once = (name: string, listener: Listener) => {
      const stop = on(name, (value) => {
        stop();
        listener(value);
      });
      return stop;
    };
    const emit = (name: string, value?: unknown) => {
      for (const listener of [...(listeners.get(name) ?? [])]) listener(value);
    };
    return { on, once, off, emit };
  }

  function makeCell(name: string, first: unknown) {
    let value = first;
    const listeners = new Set<Listener>();
    const take: Listener = (next) => {
      value = next;
      for (const listener of listeners) listener(next);
    };
    followers.set(name, take);
    const made = {
      get value() {
        return value;
      },
      set(next: unknown) {
        take(next);
        tell({ kind: "cell", cell: name, value: next });
      },
      subscribe(listener: Listener) {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
      /** Sets it once, while it is empty. */
      ensure(make: () => unknown) {
        if (value === undefined) made.set(make());
        return made;
      },
    };
    return made;
  }
}
