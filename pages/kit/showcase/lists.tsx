/*
 * Shows the kit's table with made-up files, in each state that its source can be in. The chosen
 * look decides which rows and which state the table gets; nothing is loaded. `Lists` keeps the
 * sort order and the chosen files and hands them to the table, along with the rows in their
 * original order.
 */
import { useState } from "react";
import { compareNames } from "#/base/name-order";
import { ReactiveMap } from "#/base/reactive-map";
import { ConnectionError } from "#/pages/client/connection-error";
import { Button } from "../button";
import { EmptyState } from "../empty-state";
import { Choice } from "../fields/choice";
import type { ListSource } from "../long-list/list-status";
import type { Column } from "../table/column";
import type { TableSort } from "../table/sort-rows";
import { Table } from "../table/table";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

interface File {
  readonly key: string;
  readonly size: number;
}

/**
 * Mixes the sizes without chance, so that every visit shows the same list: the first three are 0,
 * 3919 and 3838. As 7919 and 4000 share no factor, the first 4000 sizes all differ, and then they
 * repeat.
 */
const files: readonly File[] = Array.from({ length: 5000 }, (_, index) => ({
  key: `photo ${index + 1}.jpg`,
  size: (index * 7919) % 4000,
}));
const columns: readonly Column<File>[] = [
  {
    key: "name",
    title: "Name",
    width: "1fr",
    draw: ({ key }) => key,
    compare: (a, b) => compareNames(a.key, b.key),
  },
  {
    key: "size",
    title: "Size",
    width: "100px",
    draw: ({ size }) => `${size} kB`,
    compare: (a, b) => a.size - b.size,
  },
];
/**
 * Disables a part of the rows: "photo 1.jpg" with 0 kB is disabled, "photo 2.jpg" with 3919 kB
 * isn't.
 */
const isDisabled = ({ size }: File) => size < 200;

/**
 * "No more" has four rows, more to come and an error, which is the case where the start of a list
 * is there but its next part failed. `satisfies` checks the entries yet keeps their names, from
 * which the type of `look` is made.
 */
const looks = {
  Full: { rows: files, state: { kind: "ready", hasMore: false } },
  Loading: { rows: [], state: { kind: "loading" } },
  Empty: { rows: [], state: { kind: "ready", hasMore: false } },
  Failed: { rows: [], state: { kind: "failed", error: new ConnectionError() } },
  "No more": {
    rows: files.slice(0, 4),
    state: { kind: "ready", hasMore: true, error: new ConnectionError() },
  },
} as const satisfies Record<string, { rows: readonly File[]; state: ListSource["state"] }>;

export function Lists() {
  const [look, setLook] = useState<keyof typeof looks>("Full");
  // Undefined until a column is sorted by.
  const [sort, setSort] = useState<TableSort>();
  // Made once and never replaced, so that the choice outlives a change of look. Changes happen
  // inside the map, not through a setter.
  const [chosen] = useState(() => new ReactiveMap<string, File>());
  const { rows, state } = looks[look];
  // Stands in for reloading, loading more and uploading alike: each of them simply leads to the
  // full list.
  const showAll = () => setLook("Full");
  return (
    <Specimen title="A table">
      <Choice
        aria-label="State"
        value={look}
        options={Object.keys(looks).map((name) => ({ value: name as typeof look, label: name }))}
        onChange={setLook}
      />
      <Table
        label="Files"
        className={styles.table}
        rows={rows}
        columns={columns}
        sort={sort}
        onSort={setSort}
        chosen={chosen}
        isDisabled={isDisabled}
        source={{ state, reload: showAll, loadMore: showAll }}
        empty={
          <EmptyState
            icon="i-hugeicons:folder-01"
            title="No files yet"
            action={<Button onClick={showAll}>Upload</Button>}
          >
            Files that you drop here go to the cloud.
          </EmptyState>
        }
      />
    </Specimen>
  );
}
