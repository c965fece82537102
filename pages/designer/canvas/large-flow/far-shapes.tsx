import { ViewportPortal } from "@xyflow/react";
import { memo } from "react";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { CanvasEdge, CanvasNode } from "../canvas-elements";
import { standInLayout } from "../nodes/stand-in-layout";
import styles from "./far-shapes.module.css";

interface FarShapesProps {
  readonly nodes: readonly CanvasNode[];
  readonly edges: readonly CanvasEdge[];
  /** All nodes, since links may end at any. */
  readonly ends: readonly CanvasNode[];
}

/** More lines than this are one dark area. */
const mostLines = 5000;

/** The nodes and links of a very large flow that aren't drawn: an element for all of a kind costs next to nothing. */
export const FarShapes = memo(function FarShapes({ nodes, edges, ends }: FarShapesProps) {
  const byId = new Map(ends.map((node) => [node.id, node]));
  const tops = new Map<CanvasNode, ReadonlyMap<string, number>>();
  const topOf = (node: CanvasNode, handleId: string | null | undefined) => {
    if (!tops.has(node)) tops.set(node, handleTops(node));
    return tops.get(node)!.get(handleId ?? "") ?? 100;
  };
  const lines = edges.slice(0, mostLines).map((edge) => {
    const [source, target] = [byId.get(edge.source), byId.get(edge.target)];
    return source && target
      ? lineBetween(source, topOf(source, edge.sourceHandle), target, topOf(target, edge.targetHandle))
      : "";
  });
  return (
    <ViewportPortal>
      <svg className={styles.shapes} width={1} height={1} aria-hidden>
        <path className={styles.edge} d={lines.join("")} />
        <path className={styles.node} d={outlines(nodes.filter(({ selected }) => !selected))} />
        <path className={styles.selected} d={outlines(nodes.filter(({ selected }) => selected))} />
      </svg>
    </ViewportPortal>
  );
});

function outlines(nodes: readonly CanvasNode[]): string {
  return nodes
    .map(
      ({ position: { x, y }, measured: { width = 0, height = 0 } = {} }) =>
        `M${x} ${y}h${width}v${height}h${-width}z`,
    )
    .join("");
}

/** Straight: the browser takes twice as long for thousands of curves, at each step of a zoom. */
function lineBetween(source: CanvasNode, sourceTop: number, target: CanvasNode, targetTop: number): string {
  const [x, y] = [source.position.x + (source.measured?.width ?? 0), source.position.y + sourceTop];
  return `M${x} ${y}L${target.position.x} ${target.position.y + targetTop}`;
}

/** Beside a node that isn't drawn, nobody sees at which handle a line ends. */
function handleTops({ hidden, data: { store } }: CanvasNode): ReadonlyMap<string, number> {
  const dots = !hidden && store instanceof NodeStore ? standInLayout(store.meta).dots : [];
  return new Map(dots.map(({ id, top }) => [id, top + 15]));
}
