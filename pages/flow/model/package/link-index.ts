import { bindMapEntries } from "#/base/bind-map-entries";
import { cell, derive, observe, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { type Disposable, DisposableBag, type Dispose } from "#/base/lifetime";
import type { ReactiveMap } from "#/base/reactive-map";
import type { HandleOutputFrom } from "../handle-link";
import type { LinkSource } from "../links";
import type { NodeMeta } from "./node-meta";

/**
 * Counts the links from each source of a flow. A changed link costs its own node's links, however large the flow is, and
 * is told only to those who follow one of its ends.
 */
export class LinkIndex implements Disposable {
  readonly #counts = new Map<string, Writable<number>>();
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

  /** Reads a cell of this source alone. */
  isLinked(source: LinkSource): boolean {
    return this.#countOf(source).value > 0;
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #count(readSources: () => readonly LinkSource[]): Dispose {
    let counted: readonly LinkSource[] = [];
    const recount = (sources: readonly LinkSource[]) => {
      for (const source of counted) this.#add(source, -1);
      for (const source of sources) this.#add(source, 1);
      counted = sources;
    };
    const stop = observe(derive(readSources, equalData), recount);
    return () => {
      stop();
      recount([]);
    };
  }

  #add(source: LinkSource, change: number): void {
    const count$ = this.#countOf(source);
    count$.set(count$.peek() + change);
  }

  #countOf(source: LinkSource): Writable<number> {
    const key =
      "node_id" in source
        ? `node\n${source.node_id}\n${source.output_handle}`
        : `flow\n${source.input_handle}`;
    let count$ = this.#counts.get(key);
    if (!count$) this.#counts.set(key, (count$ = cell(0)));
    return count$;
  }
}

function sourcesOf(links: readonly HandleOutputFrom[] | undefined): readonly LinkSource[] {
  return (links ?? []).flatMap((link) => [...(link.from_flow ?? []), ...(link.from_node ?? [])]);
}
