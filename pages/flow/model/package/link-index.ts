import { bindMapEntries } from "#/base/bind-map-entries";
import { batch, cell, derive, observe, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { type Disposable, DisposableBag, type Dispose } from "#/base/lifetime";
import type { ReactiveMap } from "#/base/reactive-map";
import type { HandleOutputFrom } from "../handle-link";
import type { LinkSource } from "../links";
import type { NodeMeta } from "./node-meta";

/** The links from one node, or from the flow's own inputs. */
interface LinksFrom {
  /** By the names of the handles. */
  readonly counts: Map<string, number>;
  /** Tells that these have changed. A cell for each handle would take too much room: a thousand nodes may have a thousand. */
  readonly changes$: Writable<number>;
}

/**
 * Counts the links from each source of a flow. A changed link costs its own node's links, however large the flow is, and
 * is told only to those who follow one of its ends.
 */
export class LinkIndex implements Disposable {
  readonly #linksFrom = new Map<string | undefined, LinksFrom>();
  readonly #bag = new DisposableBag();

  constructor(
    nodes: ReactiveMap<string, NodeMeta>,
    outputLinks$: Readable<readonly HandleOutputFrom[] | undefined>,
  ) {
    this.#bag.add(
      bindMapEntries(nodes, ({ $ }) =>
        this.#count(() => [
          ...sourcesOf($.handleInputsFrom.value),
          ...($.slotProviders.value ?? []).flatMap((slot) => sourcesOf(slot.inputs_from)),
        ]),
      ),
    );
    this.#bag.add(this.#count(() => sourcesOf(outputLinks$.value)));
  }

  /** Reads a cell of the source's node alone. */
  isLinked(source: LinkSource): boolean {
    const { counts, changes$ } = this.#linksFromNodeOf(source);
    return changes$.value >= 0 && (counts.get(handleOf(source)) ?? 0) > 0;
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #count(readSources: () => readonly LinkSource[]): Dispose {
    let counted: readonly LinkSource[] = [];
    const recount = (sources: readonly LinkSource[]) => {
      batch(() => {
        for (const source of counted) this.#add(source, -1);
        for (const source of sources) this.#add(source, 1);
      });
      counted = sources;
    };
    const stop = observe(derive(readSources, equalData), recount);
    return () => {
      stop();
      recount([]);
    };
  }

  #add(source: LinkSource, change: number): void {
    const { counts, changes$ } = this.#linksFromNodeOf(source);
    const handle = handleOf(source);
    counts.set(handle, (counts.get(handle) ?? 0) + change);
    changes$.set(changes$.peek() + 1);
  }

  #linksFromNodeOf(source: LinkSource): LinksFrom {
    const nodeId = "node_id" in source ? source.node_id : undefined;
    let links = this.#linksFrom.get(nodeId);
    if (!links) this.#linksFrom.set(nodeId, (links = { counts: new Map(), changes$: cell(0) }));
    return links;
  }
}

function handleOf(source: LinkSource): string {
  return "node_id" in source ? source.output_handle : source.input_handle;
}

function sourcesOf(links: readonly HandleOutputFrom[] | undefined): readonly LinkSource[] {
  return (links ?? []).flatMap((link) => [...(link.from_flow ?? []), ...(link.from_node ?? [])]);
}
