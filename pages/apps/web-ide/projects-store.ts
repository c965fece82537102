import { cell, derive, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { LocalChanges } from "#/base/local-changes";
import { nameOrder } from "#/base/name-order";
import { noop } from "#/base/noop";
import type { PagedListState } from "#/base/paged-list";
import { ReactiveMap } from "#/base/reactive-map";
import type { CloudProject } from "#/pages/client/cloud-project";
import type { ProjectStore } from "#/pages/flow/workspace/project/project-store";
import { type ProjectsService, projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { storePerUser } from "#/pages/session/web-store";

type Service = Pick<
  ProjectsService,
  "listProjects" | "createProject" | "updateProject" | "deleteProject" | "keepAsNew" | "holds"
>;

/**
 * The user's workflow projects, by name. Those that belong to a conversation are hidden. What changes here counts more than
 * an answer that was asked for before.
 */
export class ProjectsStore implements Disposable {
  readonly state$: Readable<PagedListState>;
  readonly projects$: Readable<readonly CloudProject[]>;

  readonly #state$ = cell<PagedListState>({ kind: "loading" });
  readonly #projects = new ReactiveMap<string, CloudProject>();
  readonly #changes = new LocalChanges();
  readonly #service: Service;

  constructor(service: Service) {
    this.#service = service;
    this.state$ = this.#state$;
    const inOrder = nameOrder();
    this.projects$ = derive(() =>
      [...this.#projects.values()]
        .filter(({ hidden }) => !hidden)
        .toSorted((a, b) => inOrder(a.name, b.name)),
    );
  }

  /** Never fails: the state tells. What was known stays. */
  async load(): Promise<void> {
    const asked = this.#changes.ask();
    if (this.#state$.peek().kind === "failed") this.#state$.set({ kind: "loading" });
    try {
      const listed = await this.#service.listProjects();
      const isOurs = ([id]: readonly [string, CloudProject]) => this.#changes.isNewer(id, asked);
      // One that is open here stays in its place, though somebody else has deleted it.
      const isOpen = ([id]: readonly [string, CloudProject]) => !listed.has(id) && this.#service.holds(id);
      const ours = [...this.#projects.$.peek()].filter((entry) => isOurs(entry) || isOpen(entry));
      this.#projects.replace([...[...listed].filter((entry) => !isOurs(entry)), ...ours]);
      this.#state$.set({ kind: "ready", hasMore: false });
    } catch (error) {
      console.warn("[ProjectsStore] the projects could not be listed", error);
      this.#state$.set({ kind: "failed", error });
    }
  }

  async create(name: string): Promise<CloudProject> {
    const project = await this.#service.createProject({ name });
    this.#changes.note(project.id);
    this.#projects.set(project.id, project);
    return project;
  }

  /** Makes a new project of one that somebody else has deleted. Forget that one when nobody looks at it any more. */
  async keepAsNew(files: ProjectStore): Promise<CloudProject> {
    const project = await this.#service.keepAsNew(files);
    this.#changes.note(project.id);
    this.#projects.set(project.id, project);
    return project;
  }

  async update(id: string, fields: Partial<Omit<CloudProject, "id">>): Promise<void> {
    await this.#service.updateProject(id, fields);
    this.#changes.note(id);
    const project = this.#projects.peek(id);
    if (project) this.#projects.set(id, { ...project, ...fields });
  }

  async remove(id: string): Promise<void> {
    await this.#service.deleteProject(id);
    this.forget(id);
  }

  forget(id: string): void {
    this.#changes.noteRemoval(id);
    this.#projects.delete(id);
  }

  readonly dispose = noop;
}

export const projectsStoreOf = storePerUser("projectsStore", (webStore) => {
  return new ProjectsStore(projectsServiceOf(webStore));
});
