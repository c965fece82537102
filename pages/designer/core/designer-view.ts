import { cell, deriveWritable, type Writable } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import { fieldsOf } from "#/base/read-fields";
import type { NamedManifestType } from "#/pages/flow/model/identifiers";
import type { WorkspaceStorageService } from "#/pages/flow/workspace/files/workspace-storage";
import { isViewport, type Viewport } from "./geometry";

/** A subflow shows the flow inside, or itself as the block that others see. */
type SubflowViewMode = "flow" | "block";

interface DesignerView {
  readonly viewport?: Viewport;
  readonly miniMapExpanded?: true;
  readonly viewMode?: SubflowViewMode;
  readonly settingsPanelWidth?: number;
}

const prefixes = {
  flow: "designer/flow/",
  subflow: "designer/subflow/",
  slotflow: "designer/slot/",
  task: "designer/task/",
} as const satisfies Readonly<Record<NamedManifestType, string>>;

/** How somebody looks at a designer, which comes back when it is opened again. */
export type DesignerViewCells = {
  readonly [Key in keyof DesignerView as `${Key}$`]-?: Writable<DesignerView[Key]>;
};

export function bindDesignerView(
  storage: WorkspaceStorageService,
  type: NamedManifestType,
  wsId: string,
): DesignerViewCells {
  const view$ = storage.bindNamespace(prefixes[type] + wsId, (stored) => readView(type, stored));
  const field = <Key extends keyof DesignerView>(key: Key): Writable<DesignerView[Key]> =>
    deriveWritable(
      () => view$.value[key],
      (value) => {
        if (!shallowEqual(view$.peek()[key], value)) view$.set({ ...view$.peek(), [key]: value });
      },
      shallowEqual,
    );
  const viewport$ = field("viewport");
  const viewMode$ = field("viewMode");
  // A block by itself is looked at from near each time, which leaves alone where people were in its flow.
  const blockViewport$ = cell<Viewport | undefined>(undefined, shallowEqual);
  const shownViewport$ = (mode: SubflowViewMode | undefined) =>
    mode === "block" ? blockViewport$ : viewport$;
  return {
    viewport$: deriveWritable(
      () => shownViewport$(viewMode$.value).value,
      (viewport) => shownViewport$(viewMode$.peek()).set(viewport),
      shallowEqual,
    ),
    miniMapExpanded$: field("miniMapExpanded"),
    viewMode$: deriveWritable(
      () => viewMode$.value,
      (mode) => {
        blockViewport$.set(undefined);
        viewMode$.set(mode);
      },
    ),
    settingsPanelWidth$: field("settingsPanelWidth"),
  };
}

/** Gives a copy the look of what it was made from. */
export function copyDesignerView(
  storage: WorkspaceStorageService,
  from: { readonly type: NamedManifestType; readonly wsId: string },
  to: { readonly type: NamedManifestType; readonly wsId: string },
): void {
  const stored = storage.items.peek(prefixes[from.type] + from.wsId);
  if (stored !== undefined) storage.set(prefixes[to.type] + to.wsId, readView(to.type, stored));
}

/** Forgets the look of what isn't there any more. */
export function pruneDesignerViews(
  storage: WorkspaceStorageService,
  type: NamedManifestType,
  wsIds: Iterable<string>,
): void {
  const kept = new Set([...wsIds].map((id) => prefixes[type] + id));
  const keys = [...storage.items.$.peek().keys()];
  const gone = keys.filter((key) => key.startsWith(prefixes[type]) && !kept.has(key));
  if (gone.length > 0) storage.change([], gone);
}

/** The settings panel begins at its usual width each time. */
function readView(type: NamedManifestType, stored: unknown): DesignerView {
  const { viewport, miniMapExpanded, viewMode } = fieldsOf(stored);
  const initialViewport = type === "flow" ? { x: 0, y: 0, zoom: 1 } : undefined;
  return {
    viewport: isViewport(viewport) ? viewport : initialViewport,
    ...(type !== "task" && miniMapExpanded === true && { miniMapExpanded }),
    ...(type === "subflow" && { viewMode: viewMode === "block" ? viewMode : "flow" }),
  };
}
