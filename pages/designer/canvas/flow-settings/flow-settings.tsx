/*
 * Draws the settings panel of a flow or subflow: its metadata and, for a subflow, also sharing and
 * forwarded previews. Values are edited through the fields of the manifest, which the rows receive
 * directly, so there is nothing to save on closing. The width is kept in the designer's view, not
 * in the panel, and ResizeHandle writes it back there.
 */
import { designerClasses } from "#/pages/designer/core/page-markers";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { FlowMeta } from "#/pages/flow/model/package/flow-meta";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { MetadataRows } from "../nodes/settings/metadata-rows";
import { SettingsGroup } from "../nodes/settings/settings-group";
import { SharingRows } from "../nodes/settings/sharing-rows";
import { ForwardedPreviews } from "./forwarded-previews";
import styles from "./flow-settings.module.css";

/** In pixels. */
const leastWidth = 365;

interface FlowSettingsProps {
  readonly flow: FlowMeta | SubflowBlockMeta;
  /**
   * The panel doesn't know whether it is open; whoever shows it must take it away when this is
   * called.
   */
  readonly onClose: () => void;
}

/** What a flow says of itself, above a corner of its canvas. */
export function FlowSettings({ flow, onClose }: FlowSettingsProps) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { editable, view } = useDesigner();
  // The limit holds on reading as well as on writing, since the cell may be empty or hold less:
  // nothing or 200 gives 365, while 500 stays.
  const width = Math.max(leastWidth, useValue(view.settingsPanelWidth$) ?? 0);
  const icon = useValue(flow.$.icon);
  // TypeScript narrows the flow through this constant, which is what lets ForwardedPreviews below
  // take it as a SubflowBlockMeta. That works as long as it stays a const that compares
  // manifestType directly.
  const isSubflow = flow.manifestType === "subflow";
  const title = words(isSubflow ? "subflowSettings.title" : "flowSettings.title");
  return (
    <section className={`${styles.panel} ${designerClasses.noKey}`} style={{ width }} aria-label={title}>
      <header className={styles.head}>
        <span className={styles.title}>{title}</span>
        <MiniButton label={t("close")} icon="i-codicon:close" onClick={onClose} />
      </header>
      <div className={styles.rows}>
        <SettingsGroup title={words("blockEditor.metadata")}>
          <MetadataRows
            fields={flow.manifest.$$}
            icon={icon}
            editable={editable}
            sharing={isSubflow && <SharingRows fields={flow.manifest.$$} editable={editable} />}
          />
        </SettingsGroup>
        {isSubflow && (
          <SettingsGroup title={words("subflowSettings.forwardPreview")} startsOpen={false}>
            <ForwardedPreviews flow={flow} />
          </SettingsGroup>
        )}
      </div>
      <ResizeHandle
        inverse
        label={title}
        className={styles.grip}
        offset={width}
        onChange={(next) => view.settingsPanelWidth$.set(Math.max(leastWidth, next))}
      />
    </section>
  );
}
