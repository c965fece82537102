import type { Localized } from "../localized";

interface Handle extends Localized {
  readonly handle: string;
  readonly schema: Readonly<Record<string, unknown>>;
  /** What stands there until the user says otherwise. */
  readonly value?: unknown;
  readonly nullable?: boolean;
}

interface Output extends Handle {
  /** What a run gives: a text, or the name of a picture or a sample file. */
  readonly sample?: string;
}

export interface Block {
  readonly name: string;
  readonly icon: string;
  readonly title: Localized;
  readonly description: Localized;
  readonly inputs: readonly Handle[];
  readonly outputs: readonly Output[];
  /** Whether its nodes may have inputs of their own. */
  readonly takesMoreInputs?: boolean;
  /** Works out the outputs. Without it a run gives the samples. */
  readonly run?: (inputs: Readonly<Record<string, unknown>>) => Record<string, unknown>;
}

/** A package of the registry. */
export interface CataloguePackage {
  readonly name: string;
  readonly version: string;
  readonly icon: string;
  readonly title: Localized;
  readonly description: Localized;
  readonly downloads: number;
  readonly updatedAt: string;
  /** The id of the user who wrote it; by default we did. */
  readonly maintainer?: string;
  /** The machines on which it runs; any without it. */
  readonly platforms?: readonly { readonly os?: string; readonly cpu?: string; readonly gpu?: string }[];
  /** Packages that teach the agent a skill say when it applies. */
  readonly skillApplies?: Localized;
  readonly blocks: readonly Block[];
}

export const text = { type: "string" };
export const longText = { type: "string", "ui:widget": "text" };
export const file = { type: "string", "ui:widget": "file" };
export const number = { type: "number" };
export const list = { type: "array" };
export const oneOf = (...choices: string[]) => ({ type: "string", enum: choices });

export function handle(name: string, schema: Handle["schema"], en: string, zh: string): Handle {
  return { handle: name, schema, en, zh };
}

export function resultFile(sample: string): Output {
  return { ...handle("result", file, "The finished file", "处理后的文件"), sample };
}
