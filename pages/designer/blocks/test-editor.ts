import { createEvent, sendEvent } from "#/base/callable-event";
import { cell, observe } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { ConnectionError } from "#/pages/client/connection-error";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import type { PageSignals } from "#/pages/client/page-signals";
import { workspacePath } from "#/pages/client/workspace-paths";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { designerServices } from "#/pages/designer/core/test-designer";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import { EditedFile } from "#/pages/flow/workspace/project/edited-file";
import type { Faults, FaultyCloud } from "#/pages/flow/workspace/project/faulty-cloud";
import { openProject, type OpenProject } from "#/pages/flow/workspace/project/open-project";
import { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import { Designers } from "./designers";

export const calm: Faults = { refuse: 0, loseAnswer: 0, latencyMs: 50 };
export const offline: Faults = { refuse: 1, loseAnswer: 0, latencyMs: 10 };
export const spoiled: Faults = { refuse: 0.3, loseAnswer: 0.3, latencyMs: 500 };

/** Every value that somebody enters bears a number of its own, wherever it goes. */
export const marksIn = (text: string) => (text.match(/(?<!\d)1\d{6}(?!\d)/g) ?? []).map(Number);

/** Somebody with a window of the program, who has a project open or not. */
export class TestEditor {
  readonly name: string;
  faults: Faults = calm;
  projects!: ProjectsService;
  open:
    | { readonly project: OpenProject; readonly designers: Designers; readonly script: EditedFile }
    | undefined;
  /** What the page has told its user of lost values. */
  readonly told: string[] = [];

  readonly #cloud: FaultyCloud;
  readonly #pass: (ms: number) => Promise<unknown>;
  readonly #hide = createEvent();
  readonly #return = createEvent();
  #records = new Map<string, unknown>();
  #bag: DisposableBag | undefined;

  constructor(name: string, cloud: FaultyCloud, pass: (ms: number) => Promise<unknown>) {
    this.name = name;
    this.#cloud = cloud;
    this.#pass = pass;
    this.#start();
  }

  /** Opens the project, as often as it takes. */
  async openProject(): Promise<void> {
    while (!this.open) {
      const bag = (this.#bag = new DisposableBag());
      const registry = { getPackageInfo: async () => undefined };
      let ended = false;
      void openProject({
        projects: this.projects,
        projectId: "project",
        language$: cell("en"),
        bag,
        registry,
      })
        .then((project) => {
          const designers = bag.add(new Designers(designerServices(project)));
          const script = bag.add(new EditedFile(project.project, scriptPath));
          bag.add(observe(project.project.gaveWay$, (gaveWay) => this.#tell(gaveWay)));
          this.open = { project, designers, script };
          for (const flow of this.flows()) designers.open(flow);
        })
        .catch(() => bag.dispose())
        .then(() => (ended = true));
      while (!ended) await this.#pass(100);
      if (!this.open && this.faults === offline) this.faults = calm;
    }
  }

  closeProject(): void {
    this.open = undefined;
    this.#bag?.dispose();
  }

  flows(): readonly FlowLike[] {
    const { flows, subflowBlocks } = this.open!.project.workspace.packageMeta;
    return [...flows.byName.$.peek().values(), ...subflowBlocks.byName.$.peek().values()];
  }

  designerOf(flow: FlowLike): DesignerStore {
    return this.open!.designers.open(flow);
  }

  /** The marks of all that the page shows. */
  marks(): ReadonlySet<number> {
    if (!this.open) return new Set();
    const { project, designers, script } = this.open;
    const { packageMeta } = project.workspace;
    const data = [
      script.text$.peek(),
      packageMeta.manifest.toJSON(),
      packageMeta.translations.tables.en.peek(),
      this.flows().map((flow) => {
        const { comments, nodes } = designers.open(flow);
        const placed = [...comments.$.peek().values(), ...nodes.$.peek().values()];
        return [flow.manifest.toJSON(), placed.map(({ ui }) => ui.uiData$.peek())];
      }),
      [...project.project.files.$.peek()].filter(([path]) => path.includes("scriptlets")),
    ];
    return new Set(marksIn(JSON.stringify(data)));
  }

  hide(): void {
    sendEvent(this.#hide, undefined);
  }

  comeBack(): void {
    sendEvent(this.#return, undefined);
  }

  /** The program ends from one moment to the next, with whatever is on its way, and starts again. */
  crash(): void {
    const former = this.projects;
    this.#start();
    this.closeProject();
    former.dispose();
  }

  dispose(): void {
    this.closeProject();
    this.projects.dispose();
  }

  /** A new page, which has only what the last one has left on this machine. */
  #start(): void {
    const records = (this.#records = new Map(this.#records));
    const checkAlive = () => {
      if (records !== this.#records) throw new ConnectionError("The page has ended");
    };
    const cloudCall = this.#cloud.connect(() => this.faults);
    const call = (async (name, input) => {
      checkAlive();
      const answer = await cloudCall(name, input);
      checkAlive();
      return answer;
    }) as CallProcedure;
    const signals: PageSignals = {
      onHide: (listener) => this.#hide.on(listener),
      onReturn: (listener) => this.#return.on(listener),
      onLeave: () => noop,
      isActive: () => this.faults !== offline,
    };
    const kept = new KeptRecords({ database: createMemoryStore(records) });
    this.projects = new ProjectsService("user", { call, signals, kept });
  }

  #tell(gaveWay: readonly { readonly value: string | undefined }[]): void {
    for (const { value } of gaveWay) this.told.push(value ?? "");
  }
}

const scriptPath = workspacePath("tasks", "brew", "main.py");
