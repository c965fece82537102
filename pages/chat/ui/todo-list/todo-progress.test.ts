import { expect, test } from "vitest";
import type { TodoStatus } from "#/pages/client/records/part";
import { todoProgress } from "./todo-progress";

// A failed item is passed over while another hasn't started, hence 3/3 in the third row. With only
// failed and completed ones left, the first item stands, hence 1/2.
test.each<{ items: TodoStatus[]; shown: string }>([
  { items: ["completed", "completed"], shown: "completed 2/2" },
  { items: ["completed", "in-progress", "not-started"], shown: "in-progress 2/3: Doing 2" },
  { items: ["completed", "error", "not-started"], shown: "not-started 3/3: Do 3" },
  { items: ["error", "completed"], shown: "error 1/2: Do 1" },
])("a list of $items is $shown", ({ items, shown }) => {
  const list = items.map((status, index) => ({
    id: `${index}`,
    todoKey: `${index}`,
    title: `Do ${index + 1}`,
    activeTitle: `Doing ${index + 1}`,
    status,
  }));
  const { status, place, title } = todoProgress(list);
  expect(`${status} ${place}${title ? `: ${title}` : ""}`).toBe(shown);
});
