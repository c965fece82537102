import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { renamingMessage } from "#/pages/designer/handles/model/name-refusal";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useRenaming } from "#/pages/designer/kit/use-renaming";
import { useValue } from "#/pages/kit/use-value";

interface CaseNameProps {
  readonly list: ConditionList;
  readonly item: ConditionCase;
  readonly quiet?: boolean;
}

export function CaseName({ list, item, quiet = false }: CaseNameProps) {
  const { name, test, displayDescription$ } = item;
  const words = useDesignerTexts();
  const names = useValue(list.$.allHandleNames);
  const description = useValue(displayDescription$);
  const renaming = useRenaming({
    name,
    refuse: (typed) => renamingMessage(words, "handle", typed, name, names),
    onRename: (typed) => list.renameHandle(name, typed),
  });
  const title = `${words(test ? "condition.label" : "condition.default")}: ${name}`;
  return (
    <DesignerInput
      {...renaming}
      quiet={quiet}
      selects="click"
      aria-label={title}
      title={description ? `${title}\n${description}` : title}
      readOnly={list.role !== "author"}
    />
  );
}
