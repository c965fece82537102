/*
 * Shows the settings panel of one handle and switches between rows and a JSON editor for its
 * schema. The role of the source, its slot and the context decide what can be changed, and both
 * views share the same `disabled`. The schema text is opened once with the panel and disposed with
 * it, so switching views doesn't discard it.
 */
import { useEffect, useState } from "react";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import type { HandleSource } from "#/pages/flow/handles/handle-source";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import type { AnyHandleList } from "#/pages/flow/model/handle-list";
import { HandleName } from "../rows/handle-name";
import { SettingsPanel } from "../settings-panel";
import { useCanEditSchema } from "../values/value-editor";
import { HandleSchemaEditor } from "./handle-schema-editor";
import { SchemaTextEditor } from "./schema-text-editor";

/** The text that names the settings of a handle, and the button that opens them. */
export function settingsTitle({ kindRule }: Pick<HandleSource, "kindRule">) {
  // Gives the key of a text, not the text itself, so callers pass it through `words`. Any rule
  // other than "output" gets the title for inputs.
  return kindRule === "output" ? "outputHandleEditor.configPanelTitle" : "inputHandleEditor.configPanelTitle";
}

interface HandleSettingsProps {
  readonly list: AnyHandleList;
  readonly row: HandleRowStore;
}

/** All that an author can say of a handle, in rows or as JSON. */
export function HandleSettings({ list, row }: HandleSettingsProps) {
  const { name, source, context, kind$ } = row;
  const words = useDesignerTexts();
  const [showsText, setShowsText] = useState(false);
  // What is no schema yet stays while the rows show, and is there when the settings open again.
  const [text] = useState(() => row.openSchemaText());
  // Whoever opens the schema text has to dispose it. The text never changes after the first
  // render, so this cleanup belongs to the unmounting of the panel, not to the switch between
  // views.
  useEffect(() => () => text.dispose(), [text]);
  const isOfSlot = source.slotNodeId !== undefined;
  const isAuthor = source.role === "author";
  // A handle that belongs to a slot has a locked schema even if the context would allow editing,
  // and it can't be deleted here either. Its description depends on the role alone: an author can
  // still change it.
  const disabled = !useCanEditSchema(context) || isOfSlot;
  return (
    <SettingsPanel
      title={words(settingsTitle(source))}
      onClose={() => source.isSettingsOpen$?.set(false)}
      onDelete={isAuthor && !isOfSlot ? () => list.deleteHandle(name) : undefined}
      actions={
        <MiniButton
          label="JSON Schema"
          icon="i-codicon:go-to-file"
          aria-pressed={showsText}
          onClick={() => setShowsText(!showsText)}
        />
      }
    >
      {showsText ? (
        <SchemaTextEditor text={text} readOnly={disabled} />
      ) : (
        <>
          <HandleRow
            name={<DesignerLabel>{words("inputHandleEditor.handleName")}</DesignerLabel>}
            value={<HandleName list={list} row={row} />}
          />
          <HandleSchemaEditor
            schema={row.schemaWidget}
            nullable$={context.nullable$}
            kind$={kind$}
            description$={source.description$}
            allows={kindRules[source.kindRule]}
            onAllowNull={(isAllowed) => row.allowNull(isAllowed)}
            canDescribe={isAuthor}
            disabled={disabled}
            source={source}
          />
        </>
      )}
    </SettingsPanel>
  );
}
