/*
 * Draws the outputs of a node and, once there are results, a button that folds their history out
 * below the handles. The history comes from the node's run and is watched, so the count in the
 * title grows as results arrive.
 */
import { useState } from "react";
import { ReactiveMap } from "#/base/reactive-map";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { OutputHistoryEntry } from "#/pages/designer/core/run/node-run";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { HandleSection } from "#/pages/designer/handles/sections/handle-section";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { OutputHistory } from "./output-history";
import type { SectionViewProps } from "./section-view";
import { useMeasuredHandles } from "./use-measured-handles";

/**
 * One shared empty map for nodes without a run, so that useValue is called on each render and gets
 * the same source.
 */
const none = new ReactiveMap<string, OutputHistoryEntry>();

/** What a node gives, and what it has given so far. */
export function OutputSectionView({ node, section }: SectionViewProps) {
  const list = section as HandleSectionStore;
  useMeasuredHandles(node, list);
  const words = useDesignerTexts();
  const [isOpen, setOpen] = useState(false);
  const entries = useValue((node instanceof NodeStore ? node.run.history : none).$);
  const { size: count } = entries;
  const history = {
    title: `${words("handleEditor.history")} ×${count}`,
    icon: "i-codicon:history",
    count,
    active: isOpen,
    onClick: () => setOpen(!isOpen),
  };
  // Without results both the button and the history are left out. isOpen isn't reset by that, so
  // an open history shows again with the next result.
  return (
    <HandleSection section={list} {...(count > 0 && { actions: [history] })}>
      {isOpen && count > 0 && <OutputHistory entries={[...entries.values()]} />}
    </HandleSection>
  );
}
