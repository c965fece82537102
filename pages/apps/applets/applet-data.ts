import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { layChanges } from "#/base/lay-changes";
import {
  booleanOf,
  listReader,
  needed,
  otherwise,
  type Read,
  recordOf,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import { generateUuid } from "#/base/uuid";
import { isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";

/** A block that the user keeps to run again, with what they have said about it. */
export type AppletData = Read<typeof readAppletData>;
export const readAppletData = recordReader({
  id: needed(textOf),
  /** The block's package in one version. */
  packageId: needed(textOf),
  blockName: needed(textOf),
  createdAt: otherwise(timeOf, 0),
  /** Without a title, a description or an icon of its own it has the block's. */
  title: textOf,
  description: textOf,
  icon: textOf,
  /** What the next run gets, by input. */
  presetInputs: recordOf,
  /** The inputs whose values are kept nowhere. */
  forgetInputs: listReader(textOf),
  /** Somebody else has filled it in, and the user hasn't run it yet. */
  isUntried: booleanOf,
});

/** A new applet that begins with the block's own values. */
export function appletOfBlock({ packageId, blockName, inputHandleDefs = [] }: BlockInfo): AppletData {
  const presets = inputHandleDefs.flatMap((entry) =>
    isHandleGroup(entry) || entry.value === undefined ? [] : [[entry.handle, entry.value] as const],
  );
  const presetInputs = Object.fromEntries(presets);
  return { id: generateUuid(), packageId, blockName, createdAt: Date.now(), presetInputs };
}

export function withoutForgotten(data: AppletData): AppletData {
  const { presetInputs = {}, forgetInputs } = data;
  const forgotten = new Set(forgetInputs);
  const kept = Object.entries(presetInputs).filter(([handle]) => !forgotten.has(handle));
  if (kept.length === Object.keys(presetInputs).length) return data;
  return { ...data, presetInputs: Object.fromEntries(kept) };
}

/** Lays what the user has changed on the applet as others have left it, of its inputs each by itself. */
export function layAppletChanges(on: AppletData, before: AppletData, after: AppletData): AppletData {
  const laid = layChanges(on, before, after);
  if (!laid.presetInputs) return laid;
  const [inputs, ...changes] = [on, before, after].map(({ presetInputs = {} }) => presetInputs);
  return withoutForgotten({ ...laid, presetInputs: layChanges(inputs!, changes[0]!, changes[1]!) });
}

export function toAppletClipboard(data: AppletData): string {
  return JSON.stringify({ ...data, type: "applet" }, undefined, 2);
}

/** An applet of its own with what a copied one has; nothing for any other text. */
export function parseAppletClipboard(text: string): AppletData | undefined {
  const copied = tryParseJson(text);
  if (!isRecord(copied) || copied["type"] !== "applet") return undefined;
  const { packageId, blockName, presetInputs, forgetInputs } = copied;
  if (!isText(packageId) || !isText(blockName)) return undefined;
  const texts = ["title", "description", "icon"].filter((name) => isText(copied[name]));
  return withoutForgotten({
    id: generateUuid(),
    packageId,
    blockName,
    createdAt: Date.now(),
    ...Object.fromEntries(texts.map((name) => [name, copied[name]])),
    ...(isRecord(presetInputs) && { presetInputs }),
    ...(Array.isArray(forgetInputs) && { forgetInputs: forgetInputs.filter(isText) }),
  });
}

const isText = (value: unknown): value is string => typeof value === "string";
