/*
 * Keeps the open designers of a project, in one map for flows and one for task blocks, both keyed
 * by manifest path. Opening returns the known designer or makes one, and removal from a map
 * disposes of it. The maps follow the package: designers of deleted or renamed manifests are
 * closed, and the look of a moved flow is kept until the flow is opened under its new path.
 */
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import { type DesignerLook, DesignerStore } from "#/pages/designer/core/designer-store";
import { copyDesignerView, pruneDesignerViews } from "#/pages/designer/core/designer-view";
import type { RunEvents } from "#/pages/designer/core/run/run-event";
import { RunFollower } from "#/pages/designer/core/run/run-follower";
import { manifestTypes, type NamedManifestType } from "#/pages/flow/model/identifiers";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { TaskBlockMeta } from "#/pages/flow/model/package/task-block-meta";
import { newPathOf } from "#/pages/flow/workspace/project/join/new-path";
import { createDesignerSections } from "./designer-sections";
import { TaskBlockDesigner } from "./task-block-designer";

type AnyMeta = FlowLike | TaskBlockMeta;

/**
 * Stored views go by type and wsId and not by path.
 */
const viewOf = ({ manifestType: type, wsId }: FlowLike) => ({ type, wsId });

/** The designers of an open project, one for each manifest that somebody looks at. */
export class Designers implements Disposable {
  /** By the paths of their manifests. */
  readonly flows: ReadableMap<string, DesignerStore>;

  /**
   * The caller's services with the section maker added, which is why the constructor takes them
   * without it.
   */
  readonly #services: DesignerServices;
  readonly #flows = new ReactiveMap<string, DesignerStore>([], {
    onRemoved: (designer) => designer.dispose(),
  });
  readonly #taskBlocks = new ReactiveMap<string, TaskBlockDesigner>([], {
    onRemoved: (designer) => designer.dispose(),
  });
  /** How designers looked whose flows have got other paths just now, by these. */
  readonly #moved = new Map<string, DesignerLook>();
  readonly #runs: RunFollower | undefined;
  readonly #bag = new DisposableBag();

  /** Without `events`, nothing runs on this machine. */
  constructor(services: Omit<DesignerServices, "createSections">, events?: RunEvents) {
    // The order matters little for the caller, but the maps go into the bag first, as the run
    // follower and the subscriptions below work on them.
    const { storage, workspace } = services.project;
    this.#services = { ...services, createSections: createDesignerSections };
    this.flows = this.#flows;
    this.#bag.add(this.#flows);
    this.#bag.add(this.#taskBlocks);
    this.#runs = events && this.#bag.add(new RunFollower(events, this.#flows));
    this.#bag.add(
      services.project.project.onJoined(({ moved }) => {
        // The look has to be taken while the designer is still in the map under its old path.
        // Paths that didn't move are skipped.
        for (const [path, designer] of this.#flows.$.peek()) {
          const newPath = newPathOf(path, moved);
          if (newPath !== path) this.#moved.set(newPath, designer.look);
        }
      }),
    );
    // Views whose wsId no present manifest has are dropped once, at the start; later changes of
    // the names only close designers.
    for (const type of manifestTypes) {
      const { byName } = workspace.packageMeta.storeOf(type);
      const metas = [...byName.$.peek().values()];
      pruneDesignerViews(
        storage,
        type,
        metas.map(({ wsId }) => wsId),
      );
      this.#bag.add(byName.subscribe(() => this.#closeGone(type)));
    }
  }

  open(flow: FlowLike): DesignerStore {
    const { manifestPath } = flow;
    const known = this.#flows.peek(manifestPath);
    // The same path can belong to another flow object by now, for example after a manifest was
    // deleted and made anew. Then the old designer is not reused.
    if (known?.flow === flow) return known;
    const former = this.#moved.get(manifestPath);
    // A look is used once. If it stayed, a later flow at this path would take it over too.
    this.#moved.delete(manifestPath);
    // Has to come before the new DesignerStore, so that the stored view is already there under the
    // new wsId when it is made.
    if (former) copyDesignerView(this.#services.project.storage, viewOf(former.flow), viewOf(flow));
    const designer = new DesignerStore(flow, this.#services, former);
    this.#flows.set(manifestPath, designer);
    // Not awaited: the designer is returned at once, and runs that are already going reach it
    // later. Without a follower nothing happens.
    void this.#runs?.catchUp(manifestPath, designer);
    return designer;
  }

  openTaskBlock(block: TaskBlockMeta): TaskBlockDesigner {
    const { manifestPath } = block;
    const known = this.#taskBlocks.peek(manifestPath);
    if (known?.block === block) return known;
    const designer = new TaskBlockDesigner(block, this.#services);
    this.#taskBlocks.set(manifestPath, designer);
    return designer;
  }

  /** Nobody looks at a manifest any more. */
  close(manifestPath: string): void {
    // The caller need not know the kind of manifest; a path that a map doesn't have changes
    // nothing there.
    this.#flows.delete(manifestPath);
    this.#taskBlocks.delete(manifestPath);
  }

  dispose(): void {
    // Disposes of the maps, the run follower and the subscriptions, all of which the bag owns.
    this.#bag.dispose();
  }

  /** What was deleted or renamed has no designer. */
  #closeGone(type: NamedManifestType): void {
    const store = this.#services.project.workspace.packageMeta.storeOf(type);
    // Gone also means that another object now stands at the path. Manifests of other types are
    // left to their own subscription, and those of packages that can't be written are never closed
    // here.
    const isGone = (meta: AnyMeta) =>
      meta.manifestType === type && meta.packageMeta.writable && store.getByPath(meta.manifestPath) !== meta;
    for (const { flow } of this.#flows.$.peek().values()) if (isGone(flow)) this.close(flow.manifestPath);
    for (const { block } of this.#taskBlocks.$.peek().values())
      if (isGone(block)) this.close(block.manifestPath);
  }
}
