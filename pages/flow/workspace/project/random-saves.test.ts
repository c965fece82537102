/*
 * Plays random sequences of edits, renames, outages, reopenings and restarts on a page whose
 * project others change too, and checks that nothing is lost. For each seed a World is built and
 * opened, takes 40 steps and comes to rest; then page and cloud must agree, and after another
 * opening every edit noted in World.edited must be there. The steps and the cloud's faults draw
 * from one seeded random source, so a seed that fails can be played again. Time is fake and moves
 * only through pass().
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createEvent, sendEvent } from "#/base/callable-event";
import { cell } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { seededRandom } from "#/base/seeded-random";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { ConnectionError } from "#/pages/client/connection-error";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import type { PageSignals } from "#/pages/client/page-signals";
import { workspacePath } from "#/pages/client/workspace-paths";
import type { FlowMeta } from "../../model/package/flow-meta";
import { FaultyCloud } from "./faulty-cloud";
import { openProject, type OpenProject } from "./open-project";
import { ProjectsService } from "./projects-service";

/** As many as one likes: SEEDS=10000 FROM=1 npx vitest run --project unit pages/flow/workspace/project/random */
const from = Number(process.env.FROM ?? 1);
/**
 * FROM=200 with SEEDS=3 plays the seeds 200, 201 and 202.
 */
const seeds = Array.from({ length: Number(process.env.SEEDS ?? 60) }, (_, index) => from + index);

const flowPath = (name: string) => workspacePath("flows", name, "flow.zv.yaml");

/** A page with an open project, over a cloud where others work too. */
class World {
  /**
   * Stays the same through all restarts, while the service and the records are replaced.
   */
  readonly cloud: FaultyCloud;
  projects!: ProjectsService;
  /** What the page has last set in each flow. */
  readonly edited = new Map<string, Readonly<Record<string, string>>>();
  /**
   * Set by reopen() alone, which therefore has to finish before the first play().
   */
  project!: OpenProject;

  readonly #random: () => number;
  readonly #hide = createEvent();
  readonly #return = createEvent();
  #bag = new DisposableBag();
  #records = new Map<string, unknown>();
  #edits = 0;
  #underWay = 0;

  constructor(seed: number) {
    this.#random = seededRandom(seed);
    const flows = ["a", "b", "c"].map((name) => [flowPath(name), `title: "0"\ndescription: "0"\n`]);
    // The cloud shares the random source, so one more draw anywhere changes all that follows for a
    // seed.
    this.cloud = new FaultyCloud(Object.fromEntries(flows) as Record<string, string>, this.#random);
    this.#start();
  }

  /**
   * One of these 14 is picked at each step; those listed twice come twice as often. Reopening and
   * restarting also need a draw below 0.3, so each happens in about 2 of 100 steps.
   */
  readonly actions: readonly (() => unknown)[] = [
    () => this.#edit("title"),
    () => this.#edit("title"),
    () => this.#edit("icon"),
    () => this.#edit("icon"),
    () => this.#editOutside(),
    () => this.#editOutside(),
    () => this.#createOrRemoveOutside(),
    () => this.#rename(),
    () => this.#removeAndCreate(),
    () => sendEvent(this.#hide, undefined),
    () => sendEvent(this.#return, undefined),
    () => (this.cloud.faults = this.#pick([{ ...calm, latencyMs: 3000 }, offline, spoiled, calm])),
    () => this.#random() < 0.3 && this.reopen(),
    () => this.#random() < 0.3 && this.#restart(),
  ];

  async play(): Promise<void> {
    await this.#pick(this.actions)();
    // The cube makes most pauses short, so that steps overlap with saves under way: a draw of 0.5
    // gives 625 ms, one of 0.9 gives 3645 ms.
    await pass(Math.ceil(this.#random() ** 3 * 5000));
  }

  /** Closes the project and opens it again at once, as often as it takes. */
  async reopen(): Promise<void> {
    this.#bag.dispose();
    for (let opened = false; !opened;) {
      const bag = (this.#bag = new DisposableBag());
      const registry = { getPackageInfo: async () => undefined };
      const options = { projects: this.projects, projectId: "project", language$: cell("en"), bag, registry };
      let ended = false;
      void openProject(options)
        .then(
          (project) => {
            this.project = project;
            opened = true;
          },
          () => bag.dispose(),
        )
        .then(() => (ended = true));
      // Opening waits for timers that only move here, so awaiting it directly would never end.
      while (!ended) await pass(100);
      // With every call refused no attempt could succeed. Other faults stay, as a later attempt
      // may get through them.
      if (!opened && this.cloud.faults === offline) this.cloud.faults = calm;
    }
  }

  /** All is well again, and nobody changes anything. */
  async rest(): Promise<void> {
    this.cloud.faults = calm;
    await pass(100_000);
    // Somebody may have worked while nobody looked at the page.
    sendEvent(this.#return, undefined);
    await pass(5000);
  }

  async end(): Promise<void> {
    this.#bag.dispose();
    await this.rest();
    this.projects.dispose();
  }

  /** A new page, which has only what the last one left on this machine. */
  #start(): void {
    // The new page works on a copy, so what the last one still writes doesn't reach it. The map
    // also serves as the page's identity: checkAlive compares it to tell whether its page is still
    // the current one.
    const records = (this.#records = new Map(this.#records));
    const checkAlive = () => {
      if (records !== this.#records) throw new ConnectionError("The page has ended");
    };
    const call = (async (name, input) => {
      checkAlive();
      this.#underWay++;
      const answer = await this.cloud.call(name, input).finally(() => this.#underWay--);
      // Checked again after the answer: the cloud may have done the work, but a page that ended
      // meanwhile must not learn of it.
      checkAlive();
      return answer;
    }) as CallProcedure;
    const signals: PageSignals = {
      onHide: (listener) => this.#hide.on(listener),
      onReturn: (listener) => this.#return.on(listener),
      onLeave: () => () => {},
    };
    const kept = new KeptRecords({ database: createMemoryStore(records) });
    this.projects = new ProjectsService("user", { call, signals, kept });
  }

  /** The program ends, with whatever is on its way, and others go on. */
  async #restart(): Promise<void> {
    sendEvent(this.#hide, undefined);
    // What is refused when nobody listens any more would count as taken.
    while (this.cloud.faults.refuse > 0 && this.#underWay > 0) await pass(1);
    const last = this.projects;
    // Comes before the old service is disposed, so that anything it still tries to send then fails
    // as from an ended page.
    this.#start();
    last.dispose();
    await pass(6000);
    this.#editOutside();
    await this.reopen();
  }

  #edit(field: "title" | "icon"): void {
    const { manifest, manifestName } = this.#anyFlow();
    const value = `edit ${++this.#edits}`;
    manifest.$$[field].set(value);
    // Later values replace earlier ones field by field, so title and icon are both expected in the
    // end.
    this.edited.set(manifestName, { ...this.edited.get(manifestName), [field]: value });
  }

  /** Somebody else changes another field in the text that the cloud has. Mostly the page is told. */
  #editOutside(): void {
    const path = this.#pick([...this.cloud.files.keys()]);
    const text = this.cloud.files.get(path)!;
    if (!path.endsWith(".yaml")) return;
    const description = `description: "${++this.#edits}"`;
    // Others touch only the description and the page only title and icon, so no edit of the page
    // may lose to theirs. A text without such a line stays as it is.
    this.cloud.edit(path, text.replace(/^description: .*$/m, description));
    if (this.#random() < 0.7) this.project.project.refresh().catch(() => {});
  }

  #createOrRemoveOutside(): void {
    // Three names at most, so that the same flow comes and goes repeatedly.
    const path = flowPath(`theirs ${Math.floor(this.#random() * 3)}`);
    this.cloud.edit(path, this.cloud.files.has(path) ? null : "title: theirs\n");
    this.project.project.refresh().catch(() => {});
  }

  async #rename(): Promise<void> {
    const flow = this.#anyFlow();
    const name = `renamed ${++this.#edits}`;
    const renamed = this.project.editor.rename(flow, name);
    // The clock has to move before the promise is awaited, or a timer inside the renaming would
    // block the test.
    await pass(1);
    await renamed;
    // Counts on the flow object still bearing its old name after the renaming.
    this.edited.set(name, this.edited.get(flow.manifestName) ?? {});
    this.edited.delete(flow.manifestName);
  }

  async #removeAndCreate(): Promise<void> {
    const { editor } = this.project;
    const flow = this.#anyFlow();
    editor.remove(flow);
    this.edited.delete(flow.manifestName);
    // Half the time the name is taken again at once, so that a removal and a creation meet on the
    // same path.
    const name = this.#random() < 0.5 ? flow.manifestName : `new ${++this.#edits}`;
    const created = editor.create("flow", name, `title: created\ndescription: "0"\n`);
    await pass(1);
    await created;
    this.edited.set(name, { title: "created" });
  }

  /** One that nobody else removes. */
  #anyFlow(): FlowMeta {
    const flows = [...this.project.workspace.packageMeta.flows.byName.$.peek().values()];
    // There is always one left: the page starts with three, and whatever it removes it replaces.
    return this.#pick(flows.filter(({ manifestName }) => !manifestName.startsWith("theirs")));
  }

  #pick<T>(items: readonly T[]): T {
    return items[Math.floor(this.#random() * items.length)]!;
  }
}

const calm = { refuse: 0, loseAnswer: 0, latencyMs: 50 };
const offline = { refuse: 1, loseAnswer: 0, latencyMs: 10 };
const spoiled = { refuse: 0.3, loseAnswer: 0.3, latencyMs: 500 };

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

let world: World;

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  // Needs the fake clock, so it comes before the real one returns.
  await world.end();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test.each(seeds)("seed %i: at rest page and cloud hold the same, and every edit is in it", async (seed) => {
  world = new World(seed);
  await world.reopen();
  for (let step = 0; step < 40; step++) await world.play();
  await world.rest();
  const { project, workspace } = world.project;
  const shown = [...workspace.packageMeta.flows.byName.$.peek().values()].map(readFlow);
  expect(project.saves.state$.peek()).toEqual({ kind: "clean" });
  expect(Object.fromEntries(project.files.$.peek())).toEqual(Object.fromEntries(world.cloud.files));

  await world.reopen();
  const saved = [...world.project.workspace.packageMeta.flows.byName.$.peek().values()].map(readFlow);
  expect(saved).toEqual(expect.arrayContaining(shown));
  // arrayContaining lets further flows pass; the equal length rules them out, whatever the order.
  expect(saved).toHaveLength(shown.length);
  // Only the fields that the page has set are compared, since the description belongs to the
  // others.
  const edits = [...world.edited].map(([name, fields]) => expect.objectContaining({ name, ...fields }));
  expect(saved).toEqual(expect.arrayContaining(edits));
});

function readFlow({ manifestName, manifest }: FlowMeta) {
  return { name: manifestName, ...manifest.toJSON() };
}
