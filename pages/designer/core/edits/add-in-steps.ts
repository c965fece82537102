import { batch } from "#/base/cell";
import { listOf } from "#/base/read-fields";
import { sleep } from "#/base/sleep";
import { tokensIn } from "#/pages/flow/model/yaml/check-room";

/** So many nodes and links come in one go: the page must not stand still for whatever a flow or a clipboard holds. */
const stepLength = 1000;

/** So much of what a node says takes as long as one more link. */
const tokensOfOne = 40;

/** Lets `add` bring some nodes after the other onto the canvas, where there are many. `dataOf` tells what a node says. */
export async function addInSteps<Node>(
  nodes: readonly Node[],
  dataOf: (node: Node) => Readonly<Record<string, unknown>>,
  add: (some: readonly Node[]) => void,
): Promise<void> {
  const steps: Node[][] = [];
  let room = 0;
  for (const node of nodes) {
    const data = dataOf(node);
    const length = 5 + listOf(data["inputs_from"]).length + tokensIn(data) / tokensOfOne;
    if (length > room) {
      steps.push([]);
      room = stepLength;
    }
    room -= length;
    steps.at(-1)!.push(node);
  }
  for (const [index, step] of steps.entries()) {
    if (index > 0) await sleep(0);
    batch(() => add(step));
  }
}
