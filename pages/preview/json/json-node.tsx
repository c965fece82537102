/*
 * Draws JSON data as a tree that folds, by functions that call each other in turn: `JsonNode`
 * tells leaves from branches, `Branch` holds whether it is open, and its entries become nodes
 * again one level deeper. A closed branch draws no children, so the cost follows what is open.
 * With over 50 entries a branch shows groups, which are branches over slices of its entries.
 * `options` goes down unchanged to each node.
 */
import { type ReactNode, useId, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { WhenSeen } from "#/pages/kit/when-seen";
import { internalValueOf } from "./internal-value";
import { InternalValueTag } from "./internal-value-tag";
import { JsonText } from "./json-text";
import type { TreeOptions } from "./json-viewer";
import styles from "./json-viewer.module.css";

interface PlaceInTree {
  /** 0 is outermost. */
  readonly level: number;
  /** No comma follows. */
  readonly isLast: boolean;
  /** Can't be folded. */
  readonly isFixed?: boolean;
  readonly options: TreeOptions;
}

interface JsonNodeProps extends PlaceInTree {
  readonly value: unknown;
  /** Its key or its place in what is around it. */
  readonly field?: string | number;
}

export function JsonNode({ value, field, ...place }: JsonNodeProps) {
  // Index 0 and an empty key need a label too, hence the comparison with `undefined`. Numbers come
  // from lists and texts from records, which sets the style.
  const label = field !== undefined && (
    <span className={typeof field === "number" ? styles.index : styles.key}>
      {field === "" ? '""' : typeof field === "string" ? shownLine(field) : field}:
    </span>
  );
  // Asked before the test for a branch, because an internal value can be an object too and would
  // otherwise be drawn as a record.
  const internalValue = internalValueOf(value);
  if (typeof value === "object" && value !== null && !internalValue) {
    const { shouldExpandNode = isSmallRoot } = place.options;
    return (
      <Branch
        {...place}
        label={label}
        brackets={Array.isArray(value) ? "[]" : "{}"}
        entries={entriesOf(value)}
        isOpenAtFirst={shouldExpandNode(place.level, value, field)}
      />
    );
  }
  return (
    <div className={styles.node}>
      {label}
      {internalValue ? (
        <InternalValueTag data={internalValue} onClick={place.options.onZVTagClick} />
      ) : typeof value === "string" ? (
        <JsonText text={value} options={place.options} />
      ) : (
        <span className={styles.value}>{String(value as number | boolean | null)}</span>
      )}
      {!place.isLast && ","}
    </div>
  );
}

type Entry = readonly [field: string | number, value: unknown];

/**
 * The part of an array that the tree needs, so a record's entries fit as they are and a list can
 * make its own on demand.
 */
interface EntryList {
  readonly length: number;
  readonly slice: (from?: number, to?: number) => readonly Entry[];
}

/** A list may hold millions, of which only those that are drawn get their places. */
function entriesOf(value: object): EntryList {
  if (!Array.isArray(value)) return Object.entries(value);
  // Adding `from` keeps the places those of the whole list: `slice(50, 100)` gives its first entry
  // the place 50. Bounds must not be negative, or the places would be wrong.
  const slice = (from = 0, to = value.length) =>
    value.slice(from, to).map((inner: unknown, index) => [from + index, inner] as const);
  return { length: value.length, slice };
}

/**
 * A root of 10 entries starts open and one of 11 folded, as does everything below the root.
 */
function isSmallRoot(level: number, value: object): boolean {
  return level === 0 && Object.keys(value).length <= 10;
}

/** Longer lists and records come in groups, so that opening one stays quick. */
const groupSize = 50;

interface BranchProps extends PlaceInTree {
  readonly label?: ReactNode;
  readonly brackets: string;
  readonly entries: EntryList;
  readonly isOpenAtFirst: boolean;
  /** Stands for the entries of a group while it is folded. */
  readonly range?: string;
}

function Branch({ label, brackets, entries, isOpenAtFirst, range, ...place }: BranchProps) {
  const t = useTranslate();
  // `isOpenAtFirst` counts only when the branch is mounted; a later change neither opens nor
  // closes it.
  const [isOpen, setOpen] = useState(isOpenAtFirst);
  const id = useId();
  const toggle = () => setOpen(!isOpen);
  // 50 entries are drawn directly, 51 in groups. A branch with a `range` is itself a group, so it
  // isn't split again.
  const isGrouped = !range && entries.length > groupSize;
  const count = isGrouped && (
    <span className={styles.count}>{t("jsonViewer.items", { count: entries.length })}</span>
  );
  return (
    <div className={styles.node}>
      {!place.isFixed && (
        <button
          type="button"
          className={styles.toggle}
          aria-label={t(isOpen ? "collapse" : "expand")}
          aria-expanded={isOpen}
          aria-controls={isOpen ? id : undefined}
          onClick={toggle}
        />
      )}
      <span className={styles.head} onClick={place.isFixed ? undefined : toggle}>
        {label}
        {brackets[0]}
        {isOpen ? count : <span className={styles.folded}>{range ?? "..."}</span>}
      </span>
      {isOpen && (
        <div id={id} className={styles.children}>
          {isGrouped ? (
            <Groups {...place} brackets={brackets} entries={entries} />
          ) : (
            <WhenSeen isFarOff={place.options.isLarge} lines={entries.length}>
              <Entries {...place} entries={entries} />
            </WhenSeen>
          )}
        </div>
      )}
      {brackets[1]}
      {!place.isLast && !range && ","}
      {!isOpen && count}
    </div>
  );
}

type EntriesProps = Pick<BranchProps, "entries" | "level" | "options">;

/**
 * `slice()` without bounds is there because an `EntryList` has no `map`; for an ungrouped list it
 * is the step that makes the pairs of place and value.
 */
function Entries({ entries, level, options }: EntriesProps) {
  return entries
    .slice()
    .map(([field, value], index) => (
      <JsonNode
        key={field}
        field={field}
        value={value}
        level={level + 1}
        isLast={index === entries.length - 1}
        options={options}
      />
    ));
}

/**
 * 120 entries give groups that start at 0, 50 and 100.
 */
function Groups({ entries, brackets, level, options }: EntriesProps & Pick<BranchProps, "brackets">) {
  const count = Math.ceil(entries.length / groupSize);
  const starts = Array.from({ length: count }, (_, index) => index * groupSize);
  // The range ends by the group's real length, so the last of 120 entries stand under "100 ~ 119";
  // for a record these are positions, not keys. A group takes a level of its own, which puts its
  // entries two levels below the branch.
  const drawGroup = (start: number) => {
    const group = entries.slice(start, start + groupSize);
    return (
      <Branch
        key={start}
        brackets={brackets}
        entries={group}
        range={`${start} ~ ${start + group.length - 1}`}
        level={level + 1}
        isLast
        isOpenAtFirst={false}
        options={options}
      />
    );
  };
  return <InSteps items={starts} draw={drawGroup} />;
}
