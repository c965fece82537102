/*
 * Shows the quick pick with made-up items and a pretended search. The button that was clicked
 * becomes the anchor and opens the menu, and closing clears it again.
 */
import { useState } from "react";
import { sleep } from "#/base/sleep";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { DesignerButton } from "../designer-button";
import { BlockQuickPick } from "../quick-pick/block-quick-pick";

const handles = [
  { name: "text", json_schema: { type: "string" }, description: "What to ask" },
  { name: "count", json_schema: { type: "integer" } },
];
/**
 * The first three stand before the divider and so have no heading. "Python" and "typescript"
 * differ in case on purpose of the icon lookup, which ignores it.
 */
const items: readonly QuickPickItem[] = [
  { type: "scriptlet", label: "Python", data: "Python" },
  { type: "scriptlet", label: "TypeScript", data: "typescript" },
  { type: "value", label: "Value", icon: ":zavik:value:" },
  { type: "divider", label: "Language models" },
  { type: "block", label: "Ask a model", description: "Answers a question", handles },
  { type: "block", label: "Sum up", description: "Shortens a text without losing what matters in it" },
];

/**
 * Waits before it answers, so that the loading mark can be seen. It lives outside the component
 * and thus stays the same function when a pick draws the component anew.
 */
async function search(query: string): Promise<readonly QuickPickItem[]> {
  await sleep(500);
  return [{ type: "block", label: `${query} from the registry` }];
}

export function QuickPicks() {
  const [button, setButton] = useState<Element>();
  // Holds the label and, if one was chosen, the handle: "Ask a model by text", or just "Python".
  const [picked, setPicked] = useState("");
  return (
    <Specimen title="What can be added to a flow">
      <DesignerButton dropDown onClick={({ currentTarget }) => setButton(currentTarget)}>
        Add node
      </DesignerButton>
      <output aria-label="Added">{picked}</output>
      {button && (
        <BlockQuickPick
          anchor={button}
          items={items}
          onSearch={search}
          onPick={({ label }, handle) => setPicked([label, handle].filter(Boolean).join(" by "))}
          onClose={() => setButton(undefined)}
        />
      )}
    </Specimen>
  );
}
