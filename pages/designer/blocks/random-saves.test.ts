/*
 * Plays three editors and an assistant who change one project over a faulty network, then checks
 * that nothing anybody entered is lost. Each entry contains a unique number, and World records who
 * entered it, which numbers were knowingly taken away and where nodes were placed. A test starts
 * the world, plays forty steps, lets it rest and then looks for the numbers in the cloud's files.
 * Time is faked, so delays and saves run when pass moves the clock. Entries found twice are
 * gathered over all seeds and judged by the last test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { parse, parseDocument, type YAMLSeq } from "yaml";
import { seededRandom } from "#/base/seeded-random";
import { workspacePath } from "#/pages/client/workspace-paths";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import { createComments } from "#/pages/designer/core/comments/comment-nodes";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { deleteNodes } from "#/pages/designer/core/edits/delete-nodes";
import type { XYPosition } from "#/pages/designer/core/geometry";
import type { NodeUIData } from "#/pages/designer/core/layout/node-ui-data";
import { connect } from "#/pages/flow/model/links";
import { renameHandleLinks } from "#/pages/flow/model/package/handle-rename";
import { FaultyCloud } from "#/pages/flow/workspace/project/faulty-cloud";
import { calm, marksIn, offline, spoiled, TestEditor } from "./test-editor";

/** As many as one likes: SEEDS=10000 FROM=1 npx vitest run --project unit pages/designer/blocks/random-saves */
const from = Number(process.env.FROM ?? 1);
/**
 * With FROM=1 and SEEDS=120 these are 1 to 120. To repeat a single failing seed, set FROM to it
 * and SEEDS to 1.
 */
const seeds = Array.from({ length: Number(process.env.SEEDS ?? 120) }, (_, index) => from + index);

const files = {
  "package.zv.yaml": "name: tea\n",
  "flows/main/flow.zv.yaml": `title: Main # the one that runs
nodes:
  # where all begins
  - node_id: start
    values: [{handle: cup, value: small}]
  - {node_id: end, task: "self::brew", description: 1000001}
`,
  "subflows/pot/subflow.zv.yaml": "title: Pot\nnodes: []\n",
  "tasks/brew/task.zv.yaml": `inputs_def: [{handle: leaf}]
outputs_def: [{handle: tea}]
executor: {name: python, options: {entry: main.py}}
`,
  "tasks/brew/main.py": "import tea\n\ndef main():\n    water = 1\n    leaves = 2\n    return tea\n",
  "zv-locales/en.json": "{}\n",
};

class World {
  readonly cloud: FaultyCloud;
  readonly editors: readonly TestEditor[];
  /** What has happened, for whoever looks for the cause of a fault. */
  readonly log: string[] = [];
  /** Whatever anybody has entered bears a number of its own. */
  readonly entered = new Map<
    number,
    { readonly by: TestEditor | undefined; readonly at: number; readonly what: string }
  >();
  /** Numbers that somebody took away who had seen them, or who never got to keep them. */
  readonly gone = new Set<number>();
  /** Those that went with a node or a block. */
  readonly deleted = new Set<number>();
  /** With each place what its node said then. */
  readonly placed = new Map<number, readonly number[]>();
  /**
   * The cloud draws from this same sequence, so an added or dropped draw anywhere changes all that
   * follows for a seed.
   */
  readonly #random: () => number;
  /**
   * Counts up for handles and blocks together, so no new name is given out twice in a world.
   */
  #steps = 0;

  constructor(seed: number) {
    this.#random = seededRandom(seed);
    const paths = Object.entries(files).map(([path, text]) => [workspacePath(path), text]);
    this.cloud = new FaultyCloud(Object.fromEntries(paths) as typeof files, this.#random);
    this.editors = ["Ann", "Bob", "Cai"].map((name) => new TestEditor(name, this.cloud, pass));
  }

  /**
   * The keys matter: an edit is drawn by them, and those that start with "delete" or "remove"
   * count the numbers they take away as deleted.
   */
  readonly #edits: Readonly<Record<string, (designer: DesignerStore, editor: TestEditor) => unknown>> = {
    addValue: async (designer, editor) => {
      const x = this.#mark(editor, "place of a new value");
      // The number itself serves as x, and y follows from it: 1000002 gives 29. So a place can be
      // recognised in the layout without storing its y.
      const id = await addNode(designer, { type: "value" }, { x, y: x % 97 });
      const [value, title] = ["new value", "title of a new value"].map((what) => this.#mark(editor, what));
      designer.flow.manifest.nodes.peek(id!)!.$$.title.set(`t${title}`);
      const node = designer.flow.manifest.nodes.peek(id!)!;
      if (node.nodeType === "value") node.$$.values.set([{ handle: "cup", value: `v${value}` }]);
      // Ties the place to the numbers inside the node, by which the node can be found later.
      this.placed.set(x, [value!, title!]);
    },
    addScript: async (designer, editor) => {
      const x = this.#mark(editor, "place of a new script");
      const id = await addNode(designer, { type: "scriptlet", data: "python" }, { x, y: x % 97 });
      const path = designer.nodes.peek(id!)!.meta.$.scriptPath.peek()!;
      const { files } = editor.open!.project;
      // The number takes the place of the template's own comment, so it stands in a file of its
      // own beside the flow.
      files.write(path, files.read(path)!.replace("# your code", `s${this.#mark(editor, "script")}`));
    },
    value: (designer, editor) => {
      const node = this.#node(designer);
      if (node?.manifest.nodeType !== "value") return;
      const { values } = node.manifest.$$;
      const value = `v${this.#mark(editor, `value of ${node.nodeId}`)}`;
      // Replaces the first value and leaves the others. The number that stood there vanishes from
      // the editor's view, which #edit then records as gone.
      values.set(values.peek()?.map((entry, index) => (index === 0 ? { ...entry, value } : entry)));
    },
    title: (designer, editor) => {
      const node = this.#node(designer);
      node?.manifest.$$.title.set(`t${this.#mark(editor, `title of ${node.nodeId}`)}`);
    },
    description: (designer, editor) => {
      const node = this.#node(designer);
      node?.manifest.$$.description.set(`d${this.#mark(editor, `description of ${node.nodeId}`)}`);
    },
    flowTitle: ({ flow }, editor) => {
      flow.manifest.$$.title.set(`f${this.#mark(editor, `title of ${flow.manifestName}`)}`);
    },
    move: (designer, editor) => {
      const node = this.#pick([...designer.nodes.$.peek().values()]);
      if (!node) return;
      const place = this.#mark(editor, `place of ${node.nodeId}`);
      // Noted at the time of the move: these numbers tell later which node was meant, even if
      // others have changed it since.
      this.placed.set(place, marksIn(JSON.stringify(node.meta.manifest.toJSON())));
      node.ui.position$.set({ x: place, y: place % 97 });
    },
    renameHandle: ({ flow }) => {
      const node = this.#pick([...flow.nodes.$.peek().values()]);
      const block = node?.$.blockMeta.peek();
      if (node?.manifest.nodeType !== "value" || !block) return;
      const { values } = node.manifest.$$;
      const [first] = values.peek() ?? [];
      if (!first) return;
      const name = `h${++this.#steps}`;
      // Links from other nodes get the new name here; the definition itself is changed in the next
      // line.
      renameHandleLinks(flow.packageMeta, block, "output", first.handle, name);
      // Compares the entry itself, not its handle, so just the first one is renamed.
      values.set(values.peek()?.map((entry) => (entry === first ? { ...entry, handle: name } : entry)));
    },
    connect: ({ flow }) => {
      const nodes = [...flow.nodes.$.peek().values()];
      const [source, target] = [this.#pick(nodes), this.#pick(nodes)];
      const output = this.#pick(source?.$.allOutputHandleNames.peek() ?? []);
      const handle = this.#pick(target?.$.allInputHandleNames.peek() ?? []);
      // Nothing can be linked if a flow has no nodes, or the chosen ones no outputs or inputs; the
      // step then passes without a change.
      if (!output || !handle) return;
      connect(
        flow.manifest,
        { nodeId: target!.nodeId, handle },
        { node_id: source!.nodeId, output_handle: output },
      );
    },
    deleteNode: (designer) => {
      const node = this.#pick([...designer.nodes.$.peek().values()]);
      // The node start is spared, so the main flow isn't emptied by deletions.
      if (node && node.nodeId !== "start") deleteNodes(designer, [node]);
    },
    addComment: (designer, editor) => {
      const x = this.#mark(editor, "place of a new comment");
      const rfNode = { position: { x, y: x % 97 } };
      createComments(designer, [{ rfNode, content: `c${this.#mark(editor, "new comment")}` }]);
    },
    comment: (designer, editor) => {
      const comment = this.#pick([...designer.comments.$.peek().values()]);
      comment?.setContent(`c${this.#mark(editor, `comment ${comment.nodeId}`)}`);
    },
    deleteComment: (designer) => {
      const comment = this.#pick([...designer.comments.$.peek().values()]);
      if (comment) deleteNodes(designer, [comment]);
    },
    translation: ({ flow }, editor) => {
      const { translations } = flow.packageMeta;
      const keys = Object.keys(translations.tables.en.peek());
      const key = this.#pick(keys);
      const text = `l${this.#mark(editor, "translation")}`;
      // Adds a text if there is none yet, or half of the time; otherwise overwrites one, which
      // takes the former number away.
      if (!key || this.#random() < 0.5) translations.add(text, "text");
      else translations.tables.en.set({ ...translations.tables.en.peek(), [key]: text });
    },
    script: (_, editor) => {
      const { script } = editor.open!;
      const lines = (script.text$.peek() ?? "").split("\n");
      const at = Math.floor(this.#random() * lines.length);
      const line = `    line = ${this.#mark(editor, "line")}`;
      // Three times in ten the new line replaces one, otherwise it is put in before it. Even an
      // empty script splits into one line, so there is a position to choose.
      lines.splice(at, this.#random() < 0.3 ? 1 : 0, line);
      script.write(lines.join("\n"));
    },
    createBlock: async (_, editor) => {
      const { editor: blocks, files } = editor.open!.project;
      let number = 1;
      // Looks just at what this editor has. Two who haven't seen each other's blocks can both
      // arrive at new-1, and both titles must survive.
      while (files.exists(workspacePath("subflows", `new-${number}`))) number++;
      await blocks.create(
        "subflow",
        `new-${number}`,
        `title: b${this.#mark(editor, "new block")}\nnodes: []\n`,
      );
    },
    renameBlock: async (_, editor) => {
      const block = this.#block(editor);
      if (block) await editor.open!.project.editor.rename(block, `renamed-${++this.#steps}`);
    },
    removeBlock: (_, editor) => {
      const block = this.#block(editor);
      // Held back to three in ten, as a removed block takes all the numbers in it along.
      if (block && this.#random() < 0.3) editor.open!.project.editor.remove(block);
    },
  };

  async play(): Promise<void> {
    const editor = this.#pick(this.editors)!;
    // One draw decides: a tenth for the assistant, a tenth for the network, 3% each for hiding and
    // coming back, 2% for leaving, and the remaining 72% for edits.
    const dice = this.#random();
    if (dice < 0.1) this.#assist();
    else if (dice < 0.2) {
      // Calm is listed twice, so the network recovers in two of five draws. The slow one is a new
      // object and so never equals calm below.
      editor.faults = this.#pick([{ ...calm, latencyMs: 3000 }, offline, spoiled, calm, calm])!;
      this.#note(editor, `network ${JSON.stringify(editor.faults)}`);
      if (editor.faults === calm) editor.comeBack();
    } else if (dice < 0.23) {
      this.#note(editor, "hides");
      editor.hide();
    } else if (dice < 0.26) editor.comeBack();
    else if (dice < 0.28) await this.#leave(editor);
    else await this.#edit(editor);
    // The cube makes short pauses common and long ones rare: a draw of 0.5 waits 625 ms, one of
    // 0.9 waits 3645 ms. Many edits thus fall into the time of a save that is still under way.
    await pass(Math.ceil(this.#random() ** 3 * 5000));
  }

  async start(): Promise<void> {
    await Promise.all(this.editors.map((editor) => editor.openProject()));
  }

  /** All is well again, and nobody changes anything. */
  async rest(): Promise<void> {
    // Everybody is online with the project open before the clock moves on, so whatever was held
    // back can still be sent.
    for (const editor of this.editors) {
      editor.faults = calm;
      await editor.openProject();
    }
    await pass(100_000);
    // Coming back after the long wait, and waiting once more, lets all of them take in what the
    // others saved last.
    for (const editor of this.editors) editor.comeBack();
    await pass(10_000);
  }

  async end(): Promise<void> {
    for (const editor of this.editors) editor.closeProject();
    // Time must pass between closing and disposing, and again after it, since with a faked clock
    // pending work wouldn't finish by itself.
    await pass(100_000);
    for (const editor of this.editors) editor.dispose();
    await pass(1000);
  }

  async #edit(editor: TestEditor): Promise<void> {
    if (!editor.open) return;
    const flow = this.#pick(editor.flows());
    const kind = this.#pick(Object.keys(this.#edits))!;
    if (!flow) return;
    // Read before the edit, so that it holds just what this editor could see. A number that the
    // edit itself enters isn't among them and gets no excuse if it is missing afterwards.
    const before = editor.marks();
    this.#note(editor, `${kind} in ${flow.manifestName}`);
    await this.#edits[kind]!(editor.designerOf(flow), editor);
    const after = editor.marks();
    for (const mark of before) {
      if (after.has(mark)) continue;
      // Whoever had the number in view and made it vanish did so knowingly, so it no longer counts
      // as lost.
      this.gone.add(mark);
      if (/^(delete|remove)/.test(kind)) this.deleted.add(mark);
    }
  }

  /** Somebody who never waits adds a node and changes a value in what the cloud has. */
  #assist(): void {
    const path = this.#pick([...this.cloud.files.keys()].filter((own) => own.endsWith("flow.zv.yaml")))!;
    const text = this.cloud.files.get(path)!;
    // Changes the parsed document instead of plain data, so the comments in the file stay.
    const flow = parseDocument(text);
    // A flow may have been written without a list of nodes.
    if (!flow.has("nodes")) flow.set("nodes", flow.createNode([]));
    const nodes = flow.get("nodes") as YAMLSeq;
    let number = 1;
    while (text.includes(`step-${number}`)) number++;
    // The assistant has no editor, hence undefined; its entries must survive like anybody else's.
    const value = this.#mark(undefined, `step-${number} in ${path}`);
    nodes.add(flow.createNode({ node_id: `step-${number}`, values: [{ handle: "step", value }] }));
    const written = flow.toString();
    this.log.push(`${Date.now() % 10_000_000} the assistant adds step-${number} to ${path}`);
    this.cloud.edit(path, written);
    for (const editor of this.editors) {
      // Those who are online hear of the change at once. A refresh may fail on a bad network,
      // which is part of the game, so the failure is dropped.
      if (editor.faults !== offline) editor.open?.project.project.refresh().catch(() => {});
    }
  }

  async #leave(editor: TestEditor): Promise<void> {
    if (!editor.open) {
      this.#note(editor, "opens the project");
      return editor.openProject();
    }
    // Closing and crashing are equally likely, but just the crash excuses missing numbers: a
    // project that is closed must not lose any.
    if (this.#random() < 0.5) {
      this.#note(editor, "closes the project");
      return editor.closeProject();
    }
    this.#note(editor, "crashes");
    const now = Date.now();
    // What was entered less than 600 ms before a crash may not have been kept anywhere. An entry
    // 500 ms old is excused; one 700 ms old must survive.
    for (const [mark, { by, at }] of this.entered) if (by === editor && now - at < 600) this.gone.add(mark);
    editor.crash();
  }

  #mark(editor: TestEditor | undefined, what: string): number {
    // Entries are never taken out of the map, so its size gives a new number each time. The first
    // is 1000002, one above the number that the files start with.
    const mark = 1_000_002 + this.entered.size;
    this.entered.set(mark, { by: editor, at: Date.now(), what });
    this.log.push(`    ${mark} ${what}`);
    return mark;
  }

  #note(editor: TestEditor, what: string): void {
    this.log.push(`${Date.now() % 10_000_000} ${editor.name} ${what}`);
  }

  #node({ flow }: DesignerStore) {
    return this.#pick([...flow.nodes.$.peek().values()]);
  }

  #block(editor: TestEditor) {
    const { subflowBlocks } = editor.open!.project.workspace.packageMeta;
    return this.#pick([...subflowBlocks.byName.$.peek().values()]);
  }

  #pick<T>(items: readonly T[]): T | undefined {
    // An empty list gives undefined, which the callers either handle or rule out; the draw is
    // spent all the same.
    return items[Math.floor(this.#random() * items.length)];
  }
}

/** Of a node that somebody else has moved or deleted at the same time, nobody misses the place. */
function isOtherwisePlaced({ cloud, entered, deleted, placed }: World, mark: number): boolean {
  // Numbers that are no place of a node, such as a title or the place of a comment, have no entry
  // and get no excuse.
  const marks = placed.get(mark);
  if (!marks) return false;
  // The node, or something in it, was deleted, and its place went along.
  if (marks.some((each) => deleted.has(each))) return true;
  const chosen = [...entered].flatMap(([place, { what }]) => (what.startsWith("place") ? place : []));
  // What nobody has placed stands to the right of others, or below one that came to the same place at the same time.
  const standsBeside = ({ x, y }: XYPosition) =>
    chosen.some((place) => {
      // The same remainder as when the place was chosen, which gives back its y.
      const top = place % 97;
      // With 1000002 chosen, whose y is 29, a node at the same x may stand at 29 or lower down,
      // and one to the right must be a multiple of 150 away at exactly 29, such as 1000152.
      return x === place ? y >= top : x > place && (x - place) % 150 === 0 && y === top;
    });
  const places = [...cloud.files].flatMap(([path, text]) => {
    if (!path.endsWith("flow.zv.yaml")) return [];
    // The layout lies beside the flow in a hidden file: flows/main/flow.zv.yaml has
    // flows/main/.flow.ui.zv.json. The ending checked above fits subflows as well.
    const layout = cloud.files.get(path.replace(/([^/]+)\.zv\.yaml$/, ".$1.ui.zv.json")) ?? "{}";
    const { nodes = {} } = JSON.parse(layout) as { nodes?: Record<string, NodeUIData> };
    const all = (parse(text) as { nodes?: { node_id: string }[] }).nodes ?? [];
    // Finds the node by any number it had when it was placed, not by its id.
    const own = all.filter((node) => marksIn(JSON.stringify(node)).some((said) => marks.includes(said)));
    return own.map((node) => nodes[node.node_id]?.rfNode?.position);
  });
  // True as well if no node with those numbers is left. A node that is there but has no position
  // at all makes the place count as lost.
  return places.every((place) => place && standsBeside(place));
}

/**
 * The asynchronous form lets promises go on between timers, without which saves that wait for each
 * other would stand still.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

let world: World;
/** What stood there twice at the end. */
const doublings: string[] = [];

// Timers are faked before a world is made, since its editors and its log read the clock from the
// start.
beforeEach(() => {
  vi.useFakeTimers();
  // Failing saves and bad networks are wanted here, and their messages would bury the result.
  for (const level of ["warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  await world.end();
});

test.each(seeds)("seed %i: nothing that anybody has entered is lost", async (seed) => {
  world = new World(seed);
  await world.start();
  for (let step = 0; step < 40; step++) await world.play();
  await world.rest();

  const { cloud, editors, entered, gone, log } = world;
  // A number that some editor was told about isn't lost: people know of it and can enter it again.
  const told = new Set(editors.flatMap((editor) => editor.told.flatMap(marksIn)));
  // Joined with line breaks, so that a number at the end of one file can't run into the start of
  // the next.
  const marks = marksIn([...cloud.files.values()].join("\n"));
  const isThere = (mark: number) => marks.includes(mark);
  const isSafe = (mark: number) => isThere(mark) || gone.has(mark) || told.has(mark);
  const lost = [...entered.keys()].filter((mark) => !isSafe(mark) && !isOtherwisePlaced(world, mark));
  // Lists each occurrence after the first, so a number that stands there three times appears
  // twice. Numbers from the starting files aren't counted.
  const doubled = marks.filter((mark, index) => entered.has(mark) && marks.indexOf(mark) !== index);
  const tell = (what: string) => (mark: number) => {
    const { by, what: value } = entered.get(mark)!;
    return `${what} ${mark} ${by?.name ?? "Assistant"}: ${value}`;
  };
  // The log goes along as the message, so a failure shows the whole course of events.
  expect(lost.map(tell("LOST")), log.join("\n")).toEqual([]);
  // Doublings don't fail the seed; they are kept for the last test, which therefore has to run
  // after all seeds.
  if (doubled.length > 0)
    doublings.push([`seed ${seed}`, ...doubled.map(tell("DOUBLED")), ...log].join("\n"));
  for (const { open } of editors) {
    const { saves, files: shown } = open!.project.project;
    // After the rest nobody may still hold unsaved work, and what each one sees must be the
    // cloud's files, text for text.
    expect(saves.state$.peek()).toEqual({ kind: "clean" });
    expect(Object.fromEntries(shown.$.peek())).toEqual(Object.fromEntries(cloud.files));
  }
});

test("hardly ever does anything stand there twice", () => {
  // When nobody can tell whether a save has arrived, or what two have renamed, people have one too many rather than none.
  expect(doublings.length, doublings.join("\n\n")).toBeLessThanOrEqual(seeds.length / 500);
});
