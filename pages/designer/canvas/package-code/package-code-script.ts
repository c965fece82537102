interface CodeStart {
  readonly code: string;
  /** The default one without a name. */
  readonly exportName: string | undefined;
  readonly fields: Readonly<Record<string, unknown>>;
  /** Values that both sides change, by the names under which the code finds them. */
  readonly cells: Readonly<Record<string, unknown>>;
  /** The files beside the code, by their paths from there. */
  readonly resources: Readonly<Record<string, CodeResource>>;
}

export interface CodeResource {
  readonly text: string;
  readonly type: string;
}

/** What the page asks for. */
export type CodeOrder =
  | CodeStart
  | { readonly cell: string; readonly value: unknown }
  | { readonly pressed: string }
  | { readonly ending: true };

export interface CodeAction {
  readonly type: string;
  readonly title?: string | undefined;
}

/** What the page hears. */
export type CodeNews =
  | { readonly kind: "cell"; readonly cell: string; readonly value: unknown }
  | { readonly kind: "actions"; readonly actions: readonly CodeAction[] }
  /** It has put its things away. */
  | { readonly kind: "ended" }
  | { readonly kind: "failed"; readonly reason: string };

type Listener = (value: unknown) => void;

/**
 * Runs in the frame, before the code of a package, and gives it what it works with. Its text is sent there, so it may use
 * nothing from outside itself.
 */
export function servePackageCode(load: (address: string) => Promise<Record<string, unknown>>): void {
  const tell = (news: CodeNews) => parent.postMessage(news, "*");
  const followers = new Map<string, Listener>();
  const addresses = new Map<string, string>();
  const releases: unknown[] = [];
  let drawing: Promise<unknown> | undefined;
  let isEnding = false;
  let actions: readonly (CodeAction & { readonly onClick?: () => void })[] = [];

  addEventListener("message", ({ source, data: order }: MessageEvent<CodeOrder>) => {
    if (source !== top) return;
    if ("code" in order) {
      drawing = start(order).catch((error: unknown) => tell({ kind: "failed", reason: String(error) }));
    } else if ("cell" in order) followers.get(order.cell)?.(order.value);
    else if ("pressed" in order) actions.find(({ type }) => type === order.pressed)?.onClick?.();
    else if ("ending" in order) void end();
  });

  /** What drawing has answered goes first, and then what the code has asked to release. */
  async function end() {
    isEnding = true;
    for (const release of [await drawing, ...releases.reverse()].flat()) {
      try {
        if (typeof release === "function") await (release as () => unknown)();
        else await (release as { dispose?: () => unknown } | undefined)?.dispose?.();
      } catch (error) {
        console.error(error); // the others still have their turn
      }
    }
    tell({ kind: "ended" });
  }

  async function start({ code, exportName = "default", fields, cells, resources }: CodeStart) {
    const context = { ...fields, ...surroundings(resources) } as Record<string, unknown>;
    for (const [name, value] of Object.entries(cells)) {
      const [field, inner] = name.split(".") as [string, string?];
      const made = makeCell(name, value);
      if (inner) context[field] = { ...(context[field] as object), [inner]: made };
      else context[field] = made;
    }
    // The values are followed by now, so that none is missed meanwhile.
    const module = await load(URL.createObjectURL(new Blob([code], { type: "text/javascript" })));
    if (isEnding) return undefined;
    const place = document.body.appendChild(document.createElement("div"));
    const found = module[exportName] as { setup?: unknown } | undefined;
    const draw = typeof found === "function" ? found : found?.setup;
    if (typeof draw !== "function") throw new Error(`InputRenderer not found: ${exportName}`);
    return (await draw.call(found, place, context)) as unknown;
  }

  function surroundings(resources: CodeStart["resources"]) {
    return {
      events: makeEvents(),
      dispose: {
        add(disposable: unknown) {
          releases.push(disposable);
          return disposable;
        },
      },
      // For what runs beside the designer on other machines, and here nowhere.
      sendServiceMessage() {},
      postMessage() {},
      registerActions(next: typeof actions) {
        actions = next.filter(({ type }, index) => next.findIndex((each) => each.type === type) === index);
        tell({ kind: "actions", actions: actions.map(({ type, title }) => ({ type, title })) });
      },
      resolveStaticResource(uri: string) {
        if (/^(https?|data|blob):/i.test(uri)) return uri;
        const path = pathOf(uri);
        const known = addresses.get(path);
        if (known) return known;
        if (!Object.hasOwn(resources, path)) throw new Error(`Cannot resolve static resource: ${uri}`);
        const { text, type } = resources[path]!;
        const address = URL.createObjectURL(new Blob([text], { type }));
        addresses.set(path, address);
        return address;
      },
    };
  }

  /** From the folder of the code on. What leads out of it names nothing. */
  function pathOf(uri: string): string {
    const names: string[] = [];
    for (const name of uri.replace(/^file:\/\//, "").split("/")) {
      if (name === ".." && names.at(-1) !== undefined && names.at(-1) !== "..") names.pop();
      else if (name && name !== ".") names.push(name);
    }
    return names.join("/");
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
