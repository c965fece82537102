import type { ReactNode } from "react";
import type { Writable } from "#/base/cell";
import { DescriptionRow } from "#/pages/designer/handles/rows/description-row";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { NodeIcon } from "../node-icon";
import { SettingsRow } from "./settings-row";

type TextField = Writable<string | undefined>;

interface MetadataRowsProps {
  readonly fields: Readonly<Record<"icon" | "title" | "description", TextField>>;
  /** As people see it, whoever brings it. */
  readonly icon: string | undefined;
  readonly editable: boolean;
  /** No other rows follow. */
  readonly isLast?: boolean;
  /** What a whole flow lets others know of it stands right below its icon. */
  readonly sharing?: ReactNode;
  /** The row in which the name stands that others use. */
  readonly children?: ReactNode;
}

/** What people see of a node or block. */
export function MetadataRows({
  fields,
  icon,
  editable,
  isLast = true,
  sharing,
  children,
}: MetadataRowsProps) {
  const words = useDesignerTexts();
  const title = words("blockEditor.title");
  return (
    <>
      <SettingsRow
        label={words("blockEditor.icon")}
        field="icon"
        value={<NodeIcon icon={icon} icon$={editable ? fields.icon : undefined} />}
      />
      {sharing}
      <SettingsRow
        label={title}
        field="title"
        value={
          <LocalizedTextInput
            commits
            aria-label={title}
            text$={fields.title}
            placeholder={words("inputHandleEditor.unset")}
            readOnly={!editable}
          />
        }
      />
      {children}
      <DescriptionRow text$={fields.description} readOnly={!editable} level=" " isLast={isLast} />
    </>
  );
}
