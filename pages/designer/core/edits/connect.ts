/*
 * Changes links in the flow's manifest for what people draw or remove on the canvas, and only
 * while the designer is editable. A drawn link is first translated from canvas ids into a source
 * and a target.
 */
import { batch } from "#/base/cell";
import { connect, disconnectAll } from "#/pages/flow/model/links";
import type { CanvasConnection } from "../canvas-connection";
import type { DesignerStore } from "../designer-store";
import { fromCanvasConnection } from "../graph/canvas-edge";
import type { Connection } from "../graph/connection";

/** Writes a link that people have drawn. Answers false where there can't be one. */
export function connectDrawn(designer: DesignerStore, drawn: CanvasConnection): boolean {
  const connection = designer.editable ? fromCanvasConnection(designer, drawn) : undefined;
  if (connection) connect(designer.flow.manifest, connection.target, connection.source);
  // False stands both for a designer that can't be edited and for an end that can't be linked.
  return connection !== undefined;
}

export function removeEdges(designer: DesignerStore, connections: readonly Connection[]): void {
  if (designer.editable) batch(() => disconnectAll(designer.flow.manifest, connections));
}
