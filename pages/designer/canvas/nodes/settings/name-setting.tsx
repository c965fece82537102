import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useRenaming } from "#/pages/designer/kit/use-renaming";
import { SettingsRow } from "./settings-row";

interface NameSettingProps {
  readonly label: string;
  readonly field?: string;
  readonly name: string;
  readonly readOnly: boolean;
  /** Why nothing can be called so; nothing for a good name. */
  readonly refuse: (name: string) => string | undefined;
  readonly onRename: (name: string) => void;
}

/** The name by which files know a node or a block. */
export function NameSetting({ label, field, name, readOnly, refuse, onRename }: NameSettingProps) {
  const renaming = useRenaming({ name, refuse, onRename: (next) => next && onRename(next) });
  return (
    <SettingsRow
      label={label}
      {...(field && { field })}
      value={<DesignerInput aria-label={label} readOnly={readOnly} {...renaming} />}
    />
  );
}
