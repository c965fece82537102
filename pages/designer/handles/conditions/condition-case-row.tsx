/*
 * Draws one case of a condition node as a row, with lines that mark where a dragged case would
 * land. A case with a test gets a choice of AND or OR and its expressions below; one without gets
 * a fixed label. Both kinds end in `CaseRow`, which adds what they share: grip, name, settings and
 * the output dot.
 */
import type { ComponentProps } from "react";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { DragGrip, dragOver, GripSpace } from "#/pages/designer/handles/rows/drag-grip";
import { DropLine } from "#/pages/designer/handles/rows/drop-line";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleDot } from "#/pages/designer/kit/handle-dot";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { DropMark, EntryDrag } from "#/pages/flow/handles/entry-drag";
import { useValue } from "#/pages/kit/use-value";
import { CaseName } from "./case-name";
import { CaseSettings } from "./case-settings";
import { ExpressionsEditor } from "./expressions-editor";

interface ConditionCaseProps {
  readonly list: ConditionList;
  readonly item: ConditionCase;
  readonly drag: EntryDrag<ConditionCase>;
  /** On which side a dragged case would come to stand. */
  readonly dropMark?: DropMark<unknown>["side"] | undefined;
}

/** One case of a condition node, with its expressions below. */
export function ConditionCaseRow(props: ConditionCaseProps) {
  // The presence of `test` alone decides the kind of row. Without a `dropMark`, neither line is
  // drawn.
  const { item, dropMark } = props;
  return (
    <>
      {dropMark === "before" && <DropLine />}
      {item.test ? <TestedCase {...props} test={item.test} /> : <DefaultCase {...props} />}
      {dropMark === "after" && <DropLine />}
    </>
  );
}

function DefaultCase(props: ConditionCaseProps) {
  const words = useDesignerTexts();
  return (
    <CaseRow
      {...props}
      value={
        <DesignerLabel help={words("condition.defaultHelp")}>
          {words("condition.defaultDescription")}
        </DesignerLabel>
      }
    />
  );
}

/**
 * `ConditionCaseRow` has checked `test` before, so the cells in it can be read by hooks without a
 * condition, which a single component for both kinds could not do.
 */
type TestedCaseProps = ConditionCaseProps & { readonly test: NonNullable<ConditionCase["test"]> };

function TestedCase({ test, ...props }: TestedCaseProps) {
  const { list, item } = props;
  const words = useDesignerTexts();
  const isCollapsed = useValue(test.collapsed$);
  // A case that has no operator set shows "OR". Nothing is written until somebody chooses.
  const logical = useValue(test.logical$) ?? "OR";
  // Locks the operator and the adding of cases for all but the author. The expressions below are
  // locked for a "guest" only, so a role that is neither can edit them while the set of cases
  // stays as it is.
  const disabled = list.role !== "author";
  return (
    <>
      <CaseRow
        {...props}
        expanded={!isCollapsed}
        onExpandedChange={(isExpanded) => test.collapsed$.set(!isExpanded)}
        value={
          <DesignerSelect
            aria-label={words("condition.handleLogicalTitle")}
            options={(["AND", "OR"] as const).map((value) => ({
              value,
              label: words(`condition.logical.${value}`),
            }))}
            value={logical}
            onChange={(next) => test.logical$.set(next)}
            disabled={disabled}
          />
        }
        actions={[
          {
            title: words("condition.addCondition"),
            icon: "i-tabler:square-rounded-plus",
            disabled,
            // Passes the name of this case along, unlike the buttons of the whole list, which name
            // none.
            onClick: () => list.addNewHandle(item.name),
          },
        ]}
      />
      {!isCollapsed && <ExpressionsEditor expressions={test.expressions} disabled={list.role === "guest"} />}
    </>
  );
}

/**
 * The caller's props are spread first, so it can set the value and the folding, but not replace
 * the grip, name, dot or settings. Its actions come before the gear.
 */
function CaseRow({
  list,
  item,
  drag,
  actions = [],
  ...row
}: ConditionCaseProps & ComponentProps<typeof HandleRow>) {
  const words = useDesignerTexts();
  const isOpen = useValue(item.isSettingsOpen$);
  const settings = {
    title: words("condition.configPanelTitle"),
    icon: "i-codicon:gear",
    "aria-pressed": isOpen,
    onClick: () => item.isSettingsOpen$.set(!isOpen),
  };
  // The default case can't be dragged, so the author sees an empty space there that keeps the
  // names aligned; for others the prefix falls away on all rows. Each row still takes part in
  // `onDragOver`, whoever looks at it.
  return (
    <HandleRow
      {...row}
      prefix={list.role === "author" && (item.test ? <DragGrip drag={drag} entry={item} /> : <GripSpace />)}
      onDragOver={(event) => dragOver(event, drag, item)}
      name={<CaseName quiet list={list} item={item} />}
      actions={[...actions, settings]}
      suffix={<HandleDot id={toCanvasHandleId(item.name)} type="output" kind={useValue(item.edgeKind$)} />}
      beside={isOpen && <CaseSettings list={list} item={item} />}
    />
  );
}
