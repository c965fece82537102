/*
 * Checks that a load already under way gives way to changes made while it waits for its answer.
 */
import { expect, test } from "vitest";
import type { CloudProject } from "#/pages/client/cloud-project";
import { ProjectsStore } from "./projects-store";

test("a list that was asked for earlier takes no new project away, and brings no deleted one back", async () => {
  let answer!: (ids: readonly string[]) => void;
  const project = (id: string) => ({ id, name: id }) as CloudProject;
  const store = new ProjectsStore({
    listProjects: () =>
      new Promise((resolve) => {
        // Held back until the test calls it, so that both changes end between question and answer.
        answer = (ids) => resolve(new Map(ids.map((id) => [id, project(id)])));
      }),
    createProject: async ({ name }) => project(name!),
    updateProject: async () => {},
    deleteProject: async () => {},
    keepAsNew: async () => project("kept"),
    holds: () => false,
  });
  const loading = store.load();
  await store.create("new");
  await store.remove("old");
  answer(["old", "other"]);
  await loading;
  // "old" was in the answer but stays away, and "new" was missing from it but stays.
  expect(store.projects$.peek().map(({ id }) => id)).toEqual(["new", "other"]);
});
