import { bindMapEntries } from "#/base/bind-map-entries";
import { batch, derive, observe } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { Dispose } from "#/base/lifetime";
import type { ReactiveMap } from "#/base/reactive-map";
import { type Connection, connectionToEdgeId } from "./connection";
import { type EdgeSurroundings, EdgeStore } from "./edge-store";
import { connectionsOfNode, connectionsOfOutputs } from "./flow-connections";

/** Keeps one edge for each link of a flow, for as long as the link is there. */
export function followEdges(surroundings: EdgeSurroundings, edges: ReactiveMap<string, EdgeStore>): Dispose {
  const { flow } = surroundings;
  const follow = (read: () => readonly Connection[]): Dispose => {
    let own: ReadonlySet<string> = new Set();
    const show = (connections: readonly Connection[]) => {
      const next = new Map(connections.map((connection) => [connectionToEdgeId(connection), connection]));
      const came = [...next].filter(([id]) => !own.has(id));
      edges.change(
        came.map(([id, connection]) => [id, new EdgeStore(connection, surroundings)]),
        [...own].filter((id) => !next.has(id)),
      );
      own = new Set(next.keys());
    };
    const stop = observe(derive(read, equalData), show);
    return () => {
      stop();
      show([]);
    };
  };
  const stopNodes = bindMapEntries(flow.nodes, (node) => follow(() => connectionsOfNode(node)));
  const stopOutputs = follow(() => connectionsOfOutputs(flow));
  // The canvas may still be there, and would look through all edges for each node that leaves.
  return () =>
    batch(() => {
      stopNodes();
      stopOutputs();
    });
}
