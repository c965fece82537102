/*
 * Puts together the settings panel of a shared block from groups of rows, which mostly write
 * straight into the fields of the block's manifest. Whether the package is writable decides if
 * they can be edited. Renaming is different: it goes through renameManifest, after the name has
 * passed a check. Task blocks get further rows for additional handles, the executor and the custom
 * view.
 */
import { renameManifest } from "#/pages/designer/blocks/block-edits";
import { blockNameRefusal } from "#/pages/designer/blocks/block-name-refusal";
import { openBlockSource } from "#/pages/designer/blocks/open-block";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import { SettingsPanel } from "#/pages/designer/handles/settings-panel";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { AdditionalHandlesRows } from "./additional-handles-rows";
import { CustomViewRow } from "./custom-view-row";
import { ExecutorRows } from "./executor-rows";
import { MetadataRows } from "./metadata-rows";
import { NameSetting } from "./name-setting";
import { RunningRows } from "./running-rows";
import { SettingsGroup } from "./settings-group";
import { SharingRows } from "./sharing-rows";

interface BlockSettingsProps {
  readonly block: SharedBlockMeta;
  readonly services: Pick<DesignerServices, "project" | "ide">;
  readonly onClose: () => void;
}

/** What a block says of itself, for all flows that use it. */
export function BlockSettings({ block, services, onClose }: BlockSettingsProps) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { run } = useAction();
  const { manifest, manifestName, blockType } = block;
  const fields = manifest.$$;
  const editable = block.packageMeta.writable;
  // Gives the reason why a name can't be taken, or undefined if it can. The block's own name
  // passes without a check, so that leaving the field as it was is never refused. For any other
  // name blockNameRefusal gives the key of a text, which is translated here with the name put in.
  const refuse = (name: string) => {
    const refusal =
      name === manifestName ? undefined : blockNameRefusal(services.project.editor, blockType, name);
    return refusal && t(refusal, { name });
  };
  // Comparing blockType narrows the type, so that the executor and additional handles can be
  // reached without a cast. It also moves the end of the first group: without a task the metadata
  // rows are the last there, with one the row for additional outputs is. The group for the custom
  // view is left out where the block can't be edited, while the other groups stay and are only
  // locked.
  const task = block.blockType === "task" ? block : undefined;
  // A notice that comes back is the key of a text, and is shown as a toast. Without one there is
  // nothing more to do here.
  const openScript = async () => {
    const notice = await openBlockSource(services, block);
    if (notice) toast.info(t(notice));
  };
  return (
    <SettingsPanel title={words("blockEditor.configHeader")} onClose={onClose}>
      <SettingsGroup title={words("blockEditor.metadata")}>
        <MetadataRows fields={fields} icon={useValue(block.$.icon)} editable={editable} isLast={!task}>
          <NameSetting
            label={words("blockEditor.folder")}
            name={manifestName}
            readOnly={!editable}
            refuse={refuse}
            onRename={(name) => void run(() => renameManifest(services, block, name))}
          />
          <SharingRows fields={fields} editable={editable} />
        </MetadataRows>
        {task &&
          (["Inputs", "Outputs"] as const).map((side) => (
            <AdditionalHandlesRows
              key={side}
              side={side}
              setting$={side === "Inputs" ? fields.additional_inputs : fields.additional_outputs}
              editable={editable}
              isLast={side === "Outputs"}
            />
          ))}
      </SettingsGroup>
      <SettingsGroup title={words("blockEditor.runningConfig.title")}>
        <RunningRows timeout$={fields.timeout} editable={editable} />
      </SettingsGroup>
      {task && (
        <SettingsGroup title={words("blockEditor.executor.title")}>
          <ExecutorRows
            executor$={task.manifest.$$.executor}
            editable={editable}
            onOpenScript={() => void openScript()}
          />
        </SettingsGroup>
      )}
      {task && editable && (
        <SettingsGroup title={words("blockEditor.renderTitle")} startsOpen={false}>
          <CustomViewRow block={task} services={services} />
        </SettingsGroup>
      )}
    </SettingsPanel>
  );
}
