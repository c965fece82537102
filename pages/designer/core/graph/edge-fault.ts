import { isRecord } from "#/base/is-record";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import type edgeError from "#/texts/source/edge-error";
import { brokenEnd, type EdgeEnd } from "./edge-end";

export type EdgeFault = keyof typeof edgeError;

/** One end as the comparison of schemas takes it. */
interface ComparedEnd {
  readonly schema: JsonSchema;
  readonly packageId: string;
  readonly executorName?: string;
}

/** Whether all that leaves the source fits the target, which only a comparison of both schemas can tell. */
export interface SchemaComparison {
  readonly source: ComparedEnd;
  readonly target: ComparedEnd;
}

/** Why a link doesn't fit, what is to be asked about it, or nothing when all is well or nobody can tell. */
export function checkEdge(
  source: EdgeEnd | typeof brokenEnd | undefined,
  target: EdgeEnd | typeof brokenEnd | undefined,
): EdgeFault | SchemaComparison | undefined {
  if (source === brokenEnd) return "edgeError.errorNode";
  const from = source && asSeenByLinks(source.def.json_schema);
  if (!from || !target) return undefined;
  if (target === brokenEnd) return "edgeError.errorNode";
  const to = asSeenByLinks(target.def.json_schema);
  if (!to) return undefined;

  const [fromNullable, toNullable] = [source.def.nullable ?? false, target.def.nullable ?? false];
  const { kind: fromKind } = source.def;
  const { kind: toKind } = target.def;
  if (fromKind && toKind && !isKindSubset(fromKind, toKind)) return "edgeError.diffKind";
  if ((fromNullable || !toNullable) && (from.type === "null") !== (to.type === "null")) {
    return "edgeError.nullable";
  }

  const [fromMedia, toMedia] = [from.contentMediaType, to.contentMediaType];
  if (toMedia === "zavik/var") {
    if (fromMedia !== "zavik/var") return undefined;
    if (source.packageId !== target.packageId) return "edgeError.varDiffPkg";
    return source.executorName === target.executorName ? undefined : "edgeError.varDiffExecutor";
  }
  if (fromMedia === "zavik/var") return "edgeError.varDiffType";
  if (fromMedia === "zavik/bin" || toMedia === "zavik/bin") {
    if (fromMedia !== toMedia) return "edgeError.binDiffType";
    return fromNullable && !toNullable ? "edgeError.nullable" : undefined;
  }
  return { source: comparedEnd(source, from), target: comparedEnd(target, to) };
}

/** A kind may name several, with "|" between them. */
function isKindSubset(source: string, target: string): boolean {
  const [from, to] = [source, target].map((kind) => kind.split("|").filter(Boolean)) as [string[], string[]];
  return from.every((kind) => to.includes(kind));
}

/** Nothing for a handle that takes or gives anything. */
function asSeenByLinks(schema: JsonSchema | undefined): JsonSchema | undefined {
  if (!isRecord(schema) || Object.keys(schema).length === 0) return undefined;
  const isReference =
    schema.contentMediaType === "zavik/secret" || schema.contentMediaType === "zavik/credential";
  return isReference && schema.type === undefined ? { ...schema, type: "string" } : schema;
}

function comparedEnd({ def, packageId, executorName }: EdgeEnd, schema: JsonSchema): ComparedEnd {
  return { schema: def.nullable ? { anyOf: [schema, { type: "null" }] } : schema, packageId, executorName };
}
