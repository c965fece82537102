import { type ReactNode, useMemo } from "react";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { sectionRules } from "#/pages/designer/core/sections/section-rules";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { EntryDrag } from "#/pages/flow/handles/entry-drag";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { isAdditional, no$ } from "#/pages/flow/handles/handle-source";
import { useValue } from "#/pages/kit/use-value";
import { HandleEditorContext, useHandleEditor } from "../handle-editor-context";
import { ColumnTitles } from "./column-titles";
import { EmptySectionTip } from "./empty-section-tip";
import { HandleRows } from "./handle-rows";
import { type SectionAction, SectionCard } from "./section-card";
import { sectionWords } from "./section-words";

interface HandleSectionProps {
  readonly section: HandleSectionStore;
  /** Only the first input of a condition goes on to its outputs. */
  readonly isCondition?: boolean;
  /** Others than the one that adds a handle. */
  readonly actions?: readonly SectionAction[];
  /** Stands below the handles. */
  readonly children?: ReactNode;
}

/** What a node takes or gives, or a flow, or a value that stands in one. */
export function HandleSection({ section, isCondition = false, actions = [], children }: HandleSectionProps) {
  const { type, role, $ } = section;
  const words = useDesignerTexts();
  const editor = useHandleEditor();
  const isOfFlow = type === "subflowInput" || type === "subflowOutput";
  // What a flow takes is given by who uses it.
  const ownEditor = useMemo(() => (isOfFlow ? { ...editor, hidesErrors: true } : editor), [editor, isOfFlow]);
  const drag = useMemo(() => new EntryDrag<HandleRowStore>(section, isAdditional), [section]);
  const count = useValue($.handles).length;
  const takesAdditional = useValue($.takesAdditional ?? no$);
  const isAuthor = role === "author";
  const canAdd = takesAdditional || isAuthor;
  if (type === "subflowSlots") return null;
  if (!canAdd && count === 0 && !isOfFlow) return null;

  const { icon, title, add } = sectionWords[type];
  const { holdsValues } = sectionRules[type];
  const addHandle = () => section.addNewHandle();
  const adding = { title: words(add), icon: "i-codicon:add", onClick: addHandle };
  return (
    <SectionCard
      type={type}
      icon={icon}
      title={words(title)}
      help={isCondition && count > 1 ? words("condition.inputHelp") : undefined}
      actions={canAdd ? [...actions, adding] : actions}
      onDrop={() => drag.drop()}
    >
      {count > 0 && <ColumnTitles holdsValues={holdsValues} hasGrips={isAuthor} />}
      <HandleEditorContext value={ownEditor}>
        <HandleRows
          list={section}
          drag={drag}
          isOutput={!holdsValues}
          folds={!isOfFlow}
          isCondition={isCondition}
        />
      </HandleEditorContext>
      {/* An author who defines additional handles has a heading for them here. */}
      {count === 0 && canAdd && !(takesAdditional && isAuthor) && (
        <EmptySectionTip isShort={editor.hidesErrors && !isOfFlow} onClick={addHandle} />
      )}
      {children}
    </SectionCard>
  );
}
