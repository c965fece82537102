/*
 * Changes a project's workflow by rule, without a model: each message appends one step, which
 * either splits a text into lines or asks a question about it. The new step takes the text that
 * was the flow's result so far, and the result is then pointed at the new step, so the steps form
 * a chain. Both YAML files are edited as parsed documents, which keeps comments and other parts
 * that people have written. The caller gets the new texts by path and has to store them itself.
 */
import { type Document, parseDocument, type YAMLSeq } from "yaml";
import { findPackage } from "../packages/catalogue";

/** Where an assistant writes the workflow of a conversation. */
const flowPath = "/app/workspace/subflows/from-chat/subflow.zv.yaml";
const packagePath = "/app/workspace/package.zv.yaml";

const emptyFlow = `title: From the conversation
inputs_def: [{ handle: topic, value: tea, json_schema: { type: string } }]
outputs_def: [{ handle: result }]
nodes: []
`;

/** The steps that the assistant knows: each goes on with a text. */
const steps = {
  split: (text: object) => ({
    task: "array::split",
    inputs_from: [
      { handle: "text", ...text },
      { handle: "separator", value: "\n" },
    ],
  }),
  // The message and the `{{text}}` placeholder form the question; the handle `text`, declared in
  // `inputs_def`, supplies what the placeholder stands for.
  ask: (text: object, message: string) => ({
    task: "llm::ask",
    inputs_def: [{ handle: "text", json_schema: { type: "string" } }],
    inputs_from: [
      { handle: "question", value: `${message}\n{{text}}` },
      { handle: "model", value: "quick" },
      { handle: "key", value: null },
      { handle: "text", ...text },
    ],
  }),
};

/** Adds the step that a message asks for behind the last one. All else stays as people have made it. Answers the changed files. */
export function changeWorkflow(files: ReadonlyMap<string, string>, message: string): Record<string, string> {
  // With `||`, an empty file starts from the empty flow just as a missing one does.
  const flow = parseDocument(files.get(flowPath) || emptyFlow);
  const former = flow.getIn(["outputs_from", 0, "from_node"]);
  // The first step reads the flow's input `topic`. Later ones take over the former source of the
  // result: after `step-1`, the text of `step-2` comes from `step-1`.
  const text = former ? { from_node: former } : { from_flow: [{ input_handle: "topic" }] };
  // The English words must stand alone, so "split this" matches and "splitting" doesn't. The
  // Chinese ones are matched anywhere, since `\b` finds no borders between Chinese characters.
  const isSplit = /\b(split|list|lines)\b|列表|拆分|分行/i.test(message);
  const step = isSplit ? steps.split(text) : steps.ask(text, message);
  const id = freeId(flow);
  (flow.get("nodes") as YAMLSeq).add(flow.createNode({ node_id: id, title: message, ...step }));
  const output = { node_id: id, output_handle: isSplit ? "items" : "answer" };
  // Has to come after `former` was read, as it overwrites that place. The output's name depends on
  // the task: `items` for a split, `answer` for a question.
  flow.set("outputs_from", [{ handle: "result", from_node: [output] }]);

  const manifest = parseDocument(files.get(packagePath) || "version: 0.0.1");
  const [packageName = ""] = step.task.split("::");
  // The part of the task before `::` names the package, `llm` for `llm::ask`. The catalogue must
  // hold both packages that the steps use; an entry that is already there is set to the
  // catalogue's version.
  manifest.setIn(["dependencies", packageName], findPackage(packageName)!.version);
  return { [flowPath]: flow.toString(), [packagePath]: manifest.toString() };
}

function freeId(flow: Document): string {
  const { nodes } = flow.toJS() as { nodes: { node_id: string }[] };
  const isTaken = (id: string) => nodes.some(({ node_id }) => node_id === id);
  // Counting starts behind the number of nodes, but people may have removed or renamed some: with
  // `step-1` and `step-3`, it tries `step-3`, finds it taken, and gives `step-4`.
  let number = nodes.length + 1;
  while (isTaken(`step-${number}`)) number++;
  return `step-${number}`;
}
