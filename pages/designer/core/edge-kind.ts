import type { JsonSchema } from "#/pages/flow/model/handle-definition";

/** What flows through an edge, as its colour tells. */
export const edgeKinds = ["primitive", "nodejs", "python", "secret", "bin", "string", "error"] as const;
export type EdgeKind = (typeof edgeKinds)[number];

/** What flows through a handle that takes such values. */
export function edgeKindOfSchema(schema: JsonSchema | undefined, executorName?: string): EdgeKind {
  switch (schema?.contentMediaType) {
    case "zavik/secret":
    case "zavik/credential":
      return "secret";
    case "zavik/bin":
      return "bin";
    case "zavik/var":
      return executorName === "python" || executorName === "nodejs" ? executorName : "primitive";
    default:
      return "primitive";
  }
}

export function edgeKindColor(kind: EdgeKind): string {
  return `var(--edge-${kind})`;
}

/** The gradient in which an edge is drawn from its source to its target. */
export function edgeGradientId(from: EdgeKind, to: EdgeKind): string {
  return `gradient-${from}-${to}`;
}

/** For the stroke of an edge; `reversed` when it runs from right to left. */
export function edgeGradientUrl(from: EdgeKind, to: EdgeKind, reversed = false): string {
  return `url(#${reversed ? edgeGradientId(to, from) : edgeGradientId(from, to)})`;
}

/** All gradients that there can be, of which a canvas declares each once. */
export const edgeKindPairs = edgeKinds.flatMap((from) => edgeKinds.map((to) => [from, to] as const));
