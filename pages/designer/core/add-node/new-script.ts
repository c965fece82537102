/*
 * Keeps what a new script needs in each language: title, icon, file extension, executor and a
 * template to start from. addScript reads these entries, and newScriptText turns a template into
 * the text of the file, changing its indentation where another is asked for.
 */
import { reindent } from "#/base/reindent";

/**
 * The indent has to match the template, because newScriptText passes it to reindent as the step to
 * be replaced.
 */
interface ScriptKind {
  readonly title: string;
  readonly icon: string;
  readonly extension: string;
  readonly executorName: "nodejs" | "python";
  /** One step of indentation in the template. */
  readonly indent: string;
  readonly template: string;
}

/**
 * Inputs and Outputs begin empty in all three templates, as a new script node has no inputs or
 * outputs defined yet.
 */
const javaScript = `//#region generated meta
/**
 * @typedef {{}} Inputs;
 * @typedef {{}} Outputs;
 */
//#endregion

/**
 * @import { Context } from "@zavik/types/ruvane";
 * @param {Inputs} params
 * @param {Context<Inputs, Outputs>} context
 * @returns {Promise<Partial<Outputs> | undefined | void>}
 */
export default async function (params, context) {

  // your code

  // return { output: "output_value" };
};
`;

const typeScript = `//#region generated meta
type Inputs = {
}
type Outputs = {
}
//#endregion

import type { Context } from "@zavik/types/ruvane";

export default async function (
  params: Inputs,
  context: Context<Inputs, Outputs>,
): Promise<Partial<Outputs> | undefined | void> {

  // your code

  // return { output: "output_value" };
};
`;

const python = `from ruvane import Context

#region generated meta
import typing
class Inputs(typing.TypedDict):
    pass
class Outputs(typing.TypedDict):
    pass
#endregion

async def main(params: Inputs, context: Context) -> Outputs | None:

    # your code

    return {
      # "output": "output_value"
    }
`;

/** What people can write a small script in, in the order in which it is offered. */
export const scriptKinds = {
  python: {
    title: "Python",
    icon: ":skill-icons:python-light:",
    extension: ".py",
    executorName: "python",
    indent: "    ",
    template: python,
  },
  javascript: {
    title: "JavaScript",
    icon: ":skill-icons:javascript:",
    extension: ".js",
    executorName: "nodejs",
    indent: "  ",
    template: javaScript,
  },
  typescript: {
    title: "TypeScript",
    icon: ":skill-icons:typescript:",
    extension: ".ts",
    executorName: "nodejs",
    indent: "  ",
    template: typeScript,
  },
} as const satisfies Readonly<Record<string, ScriptKind>>;

/**
 * These names also form node ids: addScript asks for "+python" as the base of a Python script.
 */
export type ScriptKindName = keyof typeof scriptKinds;

/** The text that a new script begins with. */
export function newScriptText(name: ScriptKindName, indent: string = scriptKinds[name].indent): string {
  // Called with the name alone, both steps are equal, four spaces for Python. With a step of two
  // spaces given, the four of the template are to become two.
  const { template, indent: own } = scriptKinds[name];
  return reindent(template, own, indent);
}
