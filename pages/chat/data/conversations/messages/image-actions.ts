import { fieldsOf } from "#/base/read-fields";
import { type ToolCall } from "./tool-output";

/** Connector actions that make images as tasks: one action with this name submits the task, another fetches its result. */
const imageActions: ReadonlySet<string | undefined> = new Set([
  "merix-api.openai_image_async",
  "merix-api.openai_image_edit_async",
  "merix-api.fal_aura_sr",
  "merix-api.fal_remove_background",
]);

/** The submit action of an image action, under which both are known; nothing for any other action. */
export function toSubmitActionId(actionId: unknown): string | undefined {
  const [, name] = (typeof actionId === "string" && /^(.+)_(?:submit|result)$/.exec(actionId)) || [];
  return imageActions.has(name) ? `${name}_submit` : undefined;
}

/** The image action that a connector call executes, by its submit action. */
export function getConnectorImageActionId(call: ToolCall): string | undefined {
  if (call.toolName !== "connector_execute_action") return undefined;
  for (const source of [call.input, call.metadata, call.output].map(fieldsOf)) {
    const { connector } = fieldsOf(source.imageGeneration);
    const actionId = toSubmitActionId(source.actionId ?? fieldsOf(connector).actionId);
    if (actionId) return actionId;
  }
  return undefined;
}
