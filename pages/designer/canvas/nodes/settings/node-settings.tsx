/*
 * Draws the settings panel of one node, mounted only while the node's `showSettings$` cell has the
 * scope "node". The panel combines two sources: the node's manifest, whose cells the rows edit in
 * place, and the block's metadata, which tells whether an executor or a provider list applies.
 * Renaming goes through `renameNode`, since the id belongs to the flow and not to one field.
 * Closing clears the same cell that opened the panel, so no open state is kept here.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import { equalData } from "#/base/equality";
import { connectionsOf } from "#/pages/designer/core/block-connections";
import { nodeIdRefusal, renameNode } from "#/pages/designer/core/edits/rename-node";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { SettingsPanel } from "#/pages/designer/handles/settings-panel";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../../designer-context";
import { useNodeOperations } from "../use-node-operations";
import { useOpenBlock } from "../use-open-block";
import { ConnectionRows } from "./connection-rows";
import { ExecutorRows } from "./executor-rows";
import { MetadataRows } from "./metadata-rows";
import { NameSetting } from "./name-setting";
import { RunningRows } from "./running-rows";
import { SettingsGroup } from "./settings-group";
import { SettingsRow } from "./settings-row";

/** What a flow says of one of its nodes, beside the node while people want to see it. */
export function NodeSettings({ node }: { readonly node: NodeStore }) {
  // Only this one cell is read while the panel is closed. The hooks of `OpenSettings`, and what
  // they subscribe to, start when it mounts and end when the scope changes or the cell is cleared.
  return useValue(node.showSettings$)?.scope === "node" && <OpenSettings node={node} />;
}

function OpenSettings({ node }: { readonly node: NodeStore }) {
  const { meta, nodeId } = node;
  const designer = useDesigner();
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { editable, services } = designer;
  const { manifest } = meta;
  const block = useValue(meta.$.blockMeta);
  // Gets the text as typed and passes the present id along with it. A refusal comes back as a
  // translation key, which is filled in with the typed id; without one, the undefined passes
  // through and `NameSetting` takes the name as good.
  const refuse = (id: string) => {
    const refusal = nodeIdRefusal(designer, id, nodeId);
    return refusal && t(refusal, { name: id });
  };
  // Hooks are called within this markup, so they must stay outside the conditional groups to run
  // in the same order at every render. `onDelete` is undefined when the designer isn't editable,
  // because `useNodeOperations` then leaves `delete` out. The last group is for subflow nodes, and
  // for task nodes whose `block$` is empty.
  return (
    <SettingsPanel
      title={words("flowEditor.node.configHeader")}
      onClose={() => node.showSettings$.set(undefined)}
      onDelete={useNodeOperations(node).delete}
    >
      <SettingsGroup title={words("blockEditor.metadata")}>
        <MetadataRows fields={manifest.$$} icon={useValue(meta.$.icon)} editable={editable}>
          <NameSetting
            label={words("flowEditor.node.id")}
            field="node_id"
            name={nodeId}
            readOnly={!editable}
            refuse={refuse}
            onRename={(id) => renameNode(designer, nodeId, id)}
          />
        </MetadataRows>
      </SettingsGroup>
      {manifest.nodeType !== "value" && manifest.nodeType !== "condition" && (
        <SettingsGroup title={words("blockEditor.runningConfig.title")}>
          <RunningRows
            timeout$={manifest.$$.timeout}
            weight$={manifest.$$.progress_weight}
            editable={editable}
          />
        </SettingsGroup>
      )}
      {block?.blockType === "scriptlet" && (
        <SettingsGroup title={words("blockEditor.executor.title")}>
          <ExecutorRows
            executor$={block.manifest.$$.executor}
            editable={editable}
            onOpenScript={() => {
              // Read at the click and not while rendering, so the newest path counts and a change
              // of it draws nothing anew.
              const path = meta.$.scriptletEntry.peek();
              if (path) void services.ide.openResource(path);
              else toast.error(t("blockDesigner.sourceNotFound"));
            }}
          />
        </SettingsGroup>
      )}
      {(manifest.nodeType === "subflow" || (manifest.nodeType === "task" && !manifest.block$.peek())) && (
        <SettingsGroup title={words("blockEditor.taskHeader")}>
          <SharedBlockRows node={node} />
        </SettingsGroup>
      )}
    </SettingsPanel>
  );
}

/** Where the node's block comes from, and what it works with. */
function SharedBlockRows({ node }: { readonly node: NodeStore }) {
  const { services } = useDesigner();
  const words = useDesignerTexts();
  const { manifest } = node.meta;
  // False for a node that is neither a subflow nor a task, which is why the button tests it before
  // it peeks.
  const reference$ =
    manifest.nodeType === "subflow" ? manifest.$.subflow : manifest.nodeType === "task" && manifest.$.task;
  const block = useValue(node.meta.$.blockMeta);
  // Each run of `map` builds a new array, hence the comparison by `equalData`. The derived cell is
  // made anew only for another block or other services.
  const providers$ = useMemo(
    () =>
      derive(
        () => connectionsOf(block, services.project.connectors).map(([provider]) => provider),
        equalData,
      ),
    [block, services],
  );
  // When this is empty, no connection rows follow, and the block's own row ends the tree.
  const providers = useValue(providers$);
  const { openBlock } = useOpenBlock();
  // Undefined while there is no block and for other kinds, such as a scriptlet. The button is
  // disabled then, and `shared!` in its click handler relies on that.
  const shared = block?.blockType === "task" || block?.blockType === "subflow" ? block : undefined;
  return (
    <>
      <SettingsRow
        label={words("blockEditor.task")}
        field={manifest.nodeType}
        isLast={providers.length === 0}
        value={
          <DesignerButton
            disabled={!shared}
            prefix={
              <i
                className={
                  manifest.nodeType === "subflow" ? "i-codicon:type-hierarchy-sub" : "i-codicon:package"
                }
                aria-hidden
              />
            }
            onClick={() => void openBlock(shared!)}
          >
            {reference$ && reference$.peek()}
          </DesignerButton>
        }
      />
      <ConnectionRows providers={providers} />
    </>
  );
}
