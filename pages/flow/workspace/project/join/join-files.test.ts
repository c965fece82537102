/*
 * Checks joinFiles from the outside, with a small project that two sides change at the same time.
 * A case lists edits for ours, theirs and the expected result. Each list is applied to the same
 * fixture by change, so a case names just what differs, and the joined texts have to match to the
 * letter. The tests further down join large or awkward files, and limit the time as well as
 * checking the result.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { joinFiles } from "./join-files";

/**
 * The cases use paths within the project. This is put in front of them by change, and cut off
 * again before the places that gave way are compared.
 */
const root = "/app/workspace";

/** The texts of a small project. A change answers them with others, and takes a file away where it answers none. */
const files: Readonly<Record<string, string>> = {
  "package.zv.yaml": "name: tea\nui:\n  blocks:\n    - pour\n",
  "flows/tea/flow.zv.yaml": `# Our tea
title: Tea   # for all
nodes:
  # the cups
  - node_id: cups
    title: Cups
    values:
      - handle: count
        value: 12345678901234567890
  - node_id: pour
    title: "%pour%"
    task: self::pour
    inputs_from:
      - handle: cups
        from_node:
          - node_id: cups
            output_handle: count
  - node_id: stir
    task:
      executor:
        name: python
        options:
          entry: scriptlets/+scriptlet#1.py
    inputs_from:
      - handle: tea
        from_node:
          - node_id: pour
            output_handle: tea
`,
  "flows/tea/.flow.ui.zv.json": layout({ cups: 0, pour: 1, stir: 2 }, { note: "Hot" }),
  "flows/tea/scriptlets/+scriptlet#1.py": "import time\n\nprint(1)\n",
  "tasks/pour/task.zv.yaml": `title: Pour
inputs_def:
  - handle: cups
outputs_def:
  - handle: tea
slot_nodes:
  - node_id: sip
    slot:
      inputs_def: [{handle: x, description: What is drunk}]
      outputs_def: [{handle: done, description: When it is drunk}]
`,
  "flows/milk/flow.zv.yaml": "title: Milk\nicon: cup\nnodes: []\n",
  "flows/water/flow.zv.yaml": "title: Water\nicon: cup\nnodes: []\n",
  "subflows/pot/subflow.zv.yaml": block("Pot"),
  "zv-locales/en.json": '{\n  "pour": "Pour"\n}\n',
};

/** A block that holds what new nodes begin with. */
function block(title: string): string {
  // Two blocks made here differ in the first of eleven lines only. So Pot and Can look much alike,
  // and yet the case that deletes one and adds the other expects two blocks, not a renamed one.
  return `title: ${title}
nodes:
  - node_id: +python#1
    title: "Python #1"
    icon: ":skill-icons:python-light:"
    task:
      inputs_def: []
      executor:
        name: python
        options:
          entry: scriptlets/+scriptlet#1.py
`;
}

/**
 * A bare number is the distance from the left in the row at height 0, where nodes stand that
 * nobody has placed.
 */
type Place = number | readonly [x: number, y: number];

function layout(nodes: Readonly<Record<string, Place>>, comments: Readonly<Record<string, string>> = {}) {
  const places = Object.entries(nodes).map(([id, place]) => {
    // So 5 becomes x 5 and y 0, which standsInRow takes for a place in the row. The pair 70 and 80
    // is off that row, and with no other node to its left at height 80 it counts as chosen by a
    // person.
    const [x, y] = typeof place === "number" ? [place, 0] : place;
    return [id, { rfNode: { position: { x, y } } }];
  });
  // Comments get a content and no position, so a case with them is about their text alone.
  const notes = Object.entries(comments).map(([id, content]) => [id, { content }]);
  // The indentation matters: expected layouts are compared as text, and a layout that has been
  // joined is written with two spaces too. That is why a node put in on one line by ours is
  // expected on a line of its own.
  return JSON.stringify(
    { nodes: Object.fromEntries(places), commentNodes: Object.fromEntries(notes) },
    undefined,
    2,
  );
}

/**
 * An empty text to look for means the end of the file, or a file that isn't there yet. With null
 * the whole file goes, whatever stands before it.
 */
type Change = readonly [path: string, from: string, to: string | null];

/**
 * Applies the changes in order to a fresh copy of the fixture, so a later change sees what an
 * earlier one has written. Without any changes it gives the base.
 */
function change(...changes: readonly Change[]): Map<string, string> {
  const texts = new Map(Object.entries(files));
  for (const [path, from, to] of changes) {
    // A path that the fixture lacks begins as an empty text, which is how a case adds a file.
    const text = texts.get(path) ?? "";
    // Catches a mistyped case: replace would leave the text as it is without a word, and the case
    // would test less than it says.
    expect(text).toContain(from);
    // Of several matches only the first is replaced. "handle: count" with its line break also ends
    // the line with output_handle further down, but the change reaches just the value of cups,
    // which comes first.
    if (to === null) texts.delete(path);
    else texts.set(path, from === "" ? text + to : text.replace(from, to));
  }
  return new Map(Array.from(texts, ([path, text]) => [`${root}/${path}`, text]));
}

const flow = "flows/tea/flow.zv.yaml";

const places = "flows/tea/.flow.ui.zv.json";
/**
 * The fixture has no such layout, so both sides add it. In the last case ours has pour at 450 in
 * the row at height 0, and theirs has it at 90 and 85 with nothing to its left at that height. The
 * latter counts as chosen, so it is expected even though ours is preferred.
 */
const newPlaces = "flows/tea/.more.ui.zv.json";
const script = "flows/tea/scriptlets/+scriptlet#1.py";

/**
 * The title ends with the last two characters of the id, so "+value#1" is called "Value #1". When
 * ours has to become "+value#2", the expected node made here has the title "Value #2", which
 * checks that the title goes along with the id.
 */
const newNode = (id: string, more = "") =>
  `  - node_id: ${id}\n    title: "Value ${id.slice(-2)}"\n${more}    values: []\n`;
/**
 * An entry for inputs_from, indented so that it fits right before an entry that is already there.
 * Cases use it to see whether a link follows a node or a handle that gets another name.
 */
const linkTo = (id: string, output = "x") =>
  `      - handle: more\n        from_node:\n          - node_id: ${id}\n            output_handle: ${output}\n`;
/**
 * A node with a script of its own. The entry is relative to the folder of the flow, so a case that
 * uses this also adds the file under flows/tea/scriptlets. If both sides add the same one, ours
 * moves on to the next free number for the node and for the script, even though the texts are
 * equal.
 */
const newScript = (id: string, name: string) =>
  `  - node_id: ${id}\n    task:\n      executor:\n        name: python\n        options:\n          entry: scriptlets/${name}.py\n`;
/**
 * The full text of the layout, to replace all of it at once.
 */
const places0 = files[places]!;
/**
 * Reaches to the end of the file, which works because stir is the last node. A node added after it
 * in the fixture would be removed along with it.
 */
const stir = files[flow]!.slice(files[flow]!.indexOf("  - node_id: stir"));
/**
 * What goes when somebody deletes stir: the node, its place and its script. If the other side has
 * edited the script, all three are expected back, and the removal is told as what gave way. If the
 * other side has only drawn a link from stir, the removal holds and the link is dropped, which
 * leaves an empty from_node.
 */
const withoutStir: readonly Change[] = [
  [flow, stir, ""],
  [
    places,
    layout({ cups: 0, pour: 1, stir: 2 }, { note: "Hot" }),
    layout({ cups: 0, pour: 1 }, { note: "Hot" }),
  ],
  [script, "", null],
];

const slotted = "tasks/pour/task.zv.yaml";
/**
 * Has to repeat the end of the task in the fixture to the letter, because with x and done it
 * serves as the text to look for. Between two calls just the names of the handles differ, and the
 * descriptions stay.
 */
const slots = (input: string, output: string) =>
  `slot_nodes:
  - node_id: sip
    slot:
      inputs_def: [{handle: ${input}, description: What is drunk}]
      outputs_def: [{handle: ${output}, description: When it is drunk}]
`;
/**
 * Neither the fixture nor the side that renames has this file. The new names can get here only by
 * way of the flow, where the node pour runs the task and names this slotflow for the slot sip.
 */
const filling = "slotflows/+slotflow#1/slotflow.zv.yaml";
/**
 * Names the input of the slot in from_flow and its output in outputs_from. So x and done are
 * expected to become leaf and drink here, although the other side wrote them.
 */
const fill = (input: string, output: string) =>
  `outputs_from: [{handle: ${output}, from_flow: [{input_handle: ${input}}]}]\nnodes: []\n`;

/** What each of the two changes, what the joined files differ in from those before, and what gives way. */
test.each<[string, Change[], Change[], Change[], unknown[]?]>([
  [
    "fields of one node",
    [[flow, "title: Cups", "title: Our cups"]],
    [[flow, "handle: count\n", "handle: count\n        nullable: true\n"]],
    [
      [flow, "title: Cups", "title: Our cups"],
      [flow, "handle: count\n", "handle: count\n        nullable: true\n"],
    ],
  ],
  [
    "the same field",
    [[flow, "title: Cups", "title: Our cups"]],
    [[flow, "title: Cups", "title: Their cups"]],
    [[flow, "title: Cups", "title: Our cups"]],
    [[flow, "nodes/cups/title", "Their cups"]],
  ],
  [
    "a new node each, under the same id",
    [[flow, "", newNode("+value#1") + newNode("x", `    inputs_from:\n${linkTo("+value#1")}`)]],
    [[flow, "", newNode("+value#1", "    icon: x\n")]],
    [
      [
        flow,
        "",
        newNode("+value#2") +
          newNode("x", `    inputs_from:\n${linkTo("+value#2")}`) +
          newNode("+value#1", "    icon: x\n"),
      ],
    ],
  ],
  [
    "the same new node",
    [[flow, "", newNode("+value#1")]],
    [[flow, "", newNode("+value#1")]],
    [[flow, "", newNode("+value#1")]],
  ],
  [
    "one removes a node whose script the other edits",
    [...withoutStir],
    [[script, "print(1)", "print(2)"]],
    [[script, "print(1)", "print(2)"]],
    [[flow, "nodes/stir", undefined]],
  ],
  [
    "one removes a node from which the other draws a link",
    [...withoutStir],
    [[flow, "      - handle: cups\n", `${linkTo("stir")}      - handle: cups\n`]],
    [
      ...withoutStir,
      [flow, "      - handle: cups\n", "      - handle: more\n        from_node: []\n      - handle: cups\n"],
    ],
  ],
  [
    "one renames a value that the other changes and links",
    [
      [flow, "handle: count\n", "handle: number\n"],
      [flow, "output_handle: count\n", "output_handle: number\n"],
    ],
    [
      [flow, "value: 12345678901234567890", "value: 5"],
      [flow, "      - handle: tea\n", `${linkTo("cups", "count")}      - handle: tea\n`],
    ],
    [
      [flow, "handle: count\n        value: 12345678901234567890", "handle: number\n        value: 5"],
      [flow, "output_handle: count\n", "output_handle: number\n"],
      [flow, "      - handle: tea\n", `${linkTo("cups", "number")}      - handle: tea\n`],
    ],
  ],
  [
    "one removes a value, while the other is in the middle of writing a link by hand",
    [[flow, "      - handle: count\n        value: 12345678901234567890\n", "      []\n"]],
    [[flow, "output_handle: count\n", "output_handle: count\n        from_node:\n"]],
    [[flow, "      - handle: count\n        value: 12345678901234567890\n", "      []\n"]],
    [
      [
        flow,
        "",
        files[flow]!.replace("output_handle: count\n", "output_handle: count\n        from_node:\n"),
      ],
    ],
  ],
  [
    "one renames an input of a block, for which the other sets a value",
    [
      ["tasks/pour/task.zv.yaml", "handle: cups", "handle: mugs"],
      [flow, "      - handle: cups\n", "      - handle: mugs\n"],
    ],
    [[flow, "      - handle: cups\n", "      - handle: cups\n        value: 1\n"]],
    [
      ["tasks/pour/task.zv.yaml", "handle: cups", "handle: mugs"],
      [flow, "      - handle: cups\n", "      - handle: mugs\n        value: 1\n"],
    ],
  ],
  [
    "one renames what a slot gives and takes, while the other fills it",
    [[slotted, slots("x", "done"), slots("leaf", "drink")]],
    [
      [
        flow,
        "task: self::pour",
        `task: self::pour\n    slots: [{slot_node_id: sip, slotflow: "self::+slotflow#1"}]`,
      ],
      [filling, "", fill("x", "done")],
    ],
    [
      [slotted, slots("x", "done"), slots("leaf", "drink")],
      [
        flow,
        "task: self::pour",
        `task: self::pour\n    slots: [{slot_node_id: sip, slotflow: "self::+slotflow#1"}]`,
      ],
      [filling, "", fill("leaf", "drink")],
    ],
  ],
  [
    "a new value each, under the same name",
    [[flow, "    values:\n", "    values:\n      - handle: value\n        value: 1\n"]],
    [[flow, "    values:\n", "    values:\n      - handle: value\n        value: 2\n"]],
    [
      [
        flow,
        "    values:\n",
        "    values:\n      - handle: value2\n        value: 1\n      - handle: value\n        value: 2\n",
      ],
    ],
  ],
  [
    "one renames a block that the other edits and uses",
    [
      ["tasks/pour/task.zv.yaml", "", null],
      ["tasks/fill/task.zv.yaml", "", files["tasks/pour/task.zv.yaml"]!],
      [flow, "self::pour", "self::fill"],
      ["package.zv.yaml", "- pour", "- fill"],
    ],
    [
      ["tasks/pour/task.zv.yaml", "title: Pour", "title: Pour it"],
      [flow, "", "  - node_id: pour#1\n    task: self::pour\n"],
      ["package.zv.yaml", "name: tea", "name: green-tea"],
    ],
    [
      ["tasks/pour/task.zv.yaml", "", null],
      ["tasks/fill/task.zv.yaml", "", files["tasks/pour/task.zv.yaml"]!.replace("Pour", "Pour it")],
      [flow, "self::pour", "self::fill"],
      [flow, "", "  - node_id: pour#1\n    task: self::fill\n"],
      ["package.zv.yaml", "- pour", "- fill"],
      ["package.zv.yaml", "name: tea", "name: green-tea"],
    ],
  ],
  [
    "a new script each, with the same text",
    [
      [flow, "", newScript("+python#1", "+scriptlet#2")],
      ["flows/tea/scriptlets/+scriptlet#2.py", "", "pass\n"],
      [places, '"stir"', '"+python#1": {}, "stir"'],
    ],
    [
      [flow, "", newScript("+python#1", "+scriptlet#2")],
      ["flows/tea/scriptlets/+scriptlet#2.py", "", "pass\n"],
    ],
    [
      [flow, "", newScript("+python#2", "+scriptlet#3") + newScript("+python#1", "+scriptlet#2")],
      ["flows/tea/scriptlets/+scriptlet#2.py", "", "pass\n"],
      ["flows/tea/scriptlets/+scriptlet#3.py", "", "pass\n"],
      [places, '"stir"', '"+python#2": {},\n    "stir"'],
    ],
  ],
  [
    "a new flow each, under the same name",
    [["flows/cup/flow.zv.yaml", "", "title: Ours\n"]],
    [["flows/cup/flow.zv.yaml", "", "title: Theirs\n"]],
    [
      ["flows/cup/flow.zv.yaml", "", "title: Theirs\n"],
      ["flows/cup2/flow.zv.yaml", "", "title: Ours\n"],
    ],
  ],
  [
    "a new flow each, under the same name, which one has only begun",
    [["flows/cup/flow.zv.yaml", "", "nodes: []\n"]],
    [["flows/cup/flow.zv.yaml", "", `nodes:\n${newNode("+value#1")}`]],
    [["flows/cup/flow.zv.yaml", "", `nodes:\n${newNode("+value#1")}`]],
  ],
  [
    "one renames a flow after the title that the other has sent without an answer",
    [["flows/milk/flow.zv.yaml", "title: Milk", "title: Warm milk"]],
    [
      ["flows/milk/flow.zv.yaml", "", null],
      ["flows/cup/flow.zv.yaml", "", `title: Warm milk\nnodes:\n${newNode("+value#1")}`],
    ],
    [
      ["flows/milk/flow.zv.yaml", "", null],
      ["flows/cup/flow.zv.yaml", "", `title: Warm milk\nnodes:\n${newNode("+value#1")}`],
    ],
  ],
  [
    "one deletes a flow and renames another one that looks like it",
    [
      ["flows/milk/flow.zv.yaml", "", null],
      ["flows/water/flow.zv.yaml", "", null],
      ["flows/cup/flow.zv.yaml", "", "title: Water\nicon: cup\nnodes: []\n"],
    ],
    [["flows/water/flow.zv.yaml", "title: Water", "title: Water\ndescription: x"]],
    [
      ["flows/milk/flow.zv.yaml", "", null],
      ["flows/water/flow.zv.yaml", "", null],
      ["flows/cup/flow.zv.yaml", "", "title: Water\ndescription: x\nicon: cup\nnodes: []\n"],
    ],
  ],
  [
    "one deletes a block that the other edits, and makes another one of the same kind",
    [["subflows/pot/subflow.zv.yaml", "title: Pot", "title: Pot\ndescription: For two"]],
    [
      ["subflows/pot/subflow.zv.yaml", "", null],
      ["subflows/can/subflow.zv.yaml", "", block("Can")],
    ],
    [
      ["subflows/pot/subflow.zv.yaml", "title: Pot", "title: Pot\ndescription: For two"],
      ["subflows/can/subflow.zv.yaml", "", block("Can")],
    ],
    [["subflows/pot/subflow.zv.yaml", "", undefined]],
  ],
  [
    "a new text each, under the same key",
    [
      [flow, "title: Cups", 'title: "%cups%"'],
      ["zv-locales/en.json", '"pour": "Pour"', '"pour": "Pour",\n  "cups": "Cups"'],
    ],
    [
      [flow, "title: Tea", 'title: "%cups%"'],
      ["zv-locales/en.json", '"pour": "Pour"', '"pour": "Pour",\n  "cups": "Tea cups"'],
    ],
    [
      [flow, "title: Cups", 'title: "%cups2%"'],
      [flow, "title: Tea", 'title: "%cups%"'],
      ["zv-locales/en.json", '"pour": "Pour"', '"pour": "Pour",\n  "cups2": "Cups",\n  "cups": "Tea cups"'],
    ],
  ],
  [
    "a comment that the other removes, and a place",
    [[places, '"Hot"', '"Very hot"']],
    [[places, places0, layout({ cups: 5, pour: 1, stir: 2 })]],
    [[places, places0, layout({ cups: 5, pour: 1, stir: 2 }, { note: "Very hot" })]],
    [[places, "commentNodes/note", undefined]],
  ],
  [
    "a block that one removes, and in which the other only moves something for the first time",
    [["tasks/pour/task.zv.yaml", "", null]],
    [["tasks/pour/.task.ui.zv.json", "", layout({ slot: 5 })]],
    [["tasks/pour/task.zv.yaml", "", null]],
  ],
  [
    "the place of a node that one doesn't show, and the other has moved",
    [[places, places0, layout({ cups: 0, pour: 1 }, { note: "Hot" })]],
    [[places, places0, layout({ cups: 0, pour: 1, stir: [70, 80] }, { note: "Hot" })]],
    [[places, places0, layout({ cups: 0, pour: 1, stir: [70, 80] }, { note: "Hot" })]],
  ],
  [
    "the place of a node that nobody has moved, and whose neighbour has left the row",
    [[newPlaces, "", layout({ pour: [450, 0], cups: [70, 80] })]],
    [[newPlaces, "", layout({ pour: [90, 85], cups: [70, 80] })]],
    [[newPlaces, "", layout({ pour: [90, 85], cups: [70, 80] })]],
  ],
])("two change a project: %s", (_, ours, theirs, expected, lost = []) => {
  // Preferring ours settles what can't be kept from both: with two titles for cups, "Our cups"
  // stays and "Their cups" is reported. It doesn't decide who keeps a name. Where both add
  // something different under one name, theirs keeps it and ours gets another.
  const joined = joinFiles({
    base: change(),
    ours: change(...ours),
    theirs: change(...theirs),
    prefer: "ours",
  });
  // As plain objects the files are compared by path and text, and their order in the map doesn't
  // matter.
  expect(Object.fromEntries(joined.files)).toEqual(Object.fromEntries(change(...expected)));
  // The place is a path of keys, so nodes, cups and title read "nodes/cups/title", and a whole
  // file is the empty text. The value is undefined where a removal gave way.
  const told = joined.gaveWay.map(({ path, place, value }) => [
    path.slice(root.length + 1),
    place.join("/"),
    value,
  ]);
  // A case without a fifth entry expects an empty list, and so also checks that nothing was given
  // up.
  expect(told).toEqual(lost);
});

// Each start is a text on which careless reading gets slow. Work that doubled with each of the 27
// blank lines would come to more than 134 million steps. The fields on one line and the equal rows
// do the same for work that grows with the square of the length.
test.each([
  ["begins with many blank lines", "\n".repeat(27), "title: Milk\nicon: cup\n"],
  [
    "holds tens of thousands of fields on one line",
    `row: {${Array.from({ length: 40_000 }, (_, index) => `k${index}: 1, `).join("")}`,
    "tea: Milk}\nicon: cup\n",
  ],
  ["holds thousands of equal rows", "rows:\n", `${"  - 0\n".repeat(2000)}  - cup\ntitle: Milk\n`],
])("a file that %s is joined in a moment", (_, start, text) => {
  const path = `${root}/flows/milk/flow.zv.yaml`;
  // Replaces within the text after the start, so that the long part is the same on all sides and
  // the changes lie behind it.
  const fileWith = (title: string, icon: string) =>
    new Map([[path, start + text.replace("Milk", title).replace("cup", icon)]]);
  // Ours changes Milk and theirs changes cup, so a right result has both Cream and jug. A join
  // that gave up on the long part and took one side whole would fail.
  const [base, ours, theirs] = [fileWith("Milk", "cup"), fileWith("Cream", "cup"), fileWith("Milk", "jug")];
  // Begins after the texts have been built, so these don't count. The comparison of the results
  // does.
  const workedMs = countWork();
  expect(joinFiles({ base, ours, theirs, prefer: "ours" }).files).toEqual(fileWith("Cream", "jug"));
  // Far more than a moment, so that a slow machine passes and work that explodes doesn't.
  expect(workedMs()).toBeLessThan(2000);
});

/**
 * Comparing each of 2000 nodes with each other one would already take 4 million comparisons.
 */
const many = Array.from({ length: 2000 }, (_, index) => index);

// In the first case the name is part of the node ids, in the second it is the handle in the list
// of each node. So the second has 2000 lists with one new name each, and going through the file
// anew for each list would show.
test.each<[string, (index: number, name: string) => string]>([
  ["nodes", (index, name) => `  - node_id: ${name}${index}\n    values: [{handle: x}]\n`],
  ["the values of nodes", (index, name) => `  - node_id: n${index}\n    values: [{handle: ${name}}]\n`],
])(
  "thousands of %s get other names in a moment, and what the other one has changed goes there",
  (_, nodeWith) => {
    const fileWith = (name: string, title: string) => {
      // Node 7 alone has a title, which is where the other side makes its change. It has to be
      // found again after the renaming, as mug7 in the first case and as n7 in the second.
      const nodes = many.map((index) => nodeWith(index, name) + (index === 7 ? `    title: ${title}\n` : ""));
      return new Map([[`${root}/${flow}`, `nodes:\n${nodes.join("")}`]]);
    };
    // Theirs renames cup to mug throughout, while ours, still with the old names, changes the
    // title from Tea to Milk.
    const [base, ours, theirs] = [fileWith("cup", "Tea"), fileWith("cup", "Milk"), fileWith("mug", "Tea")];
    const workedMs = countWork();
    // Expects the names of theirs and the title of ours together, with the nodes in their former
    // order.
    expect(joinFiles({ base, ours, theirs, prefer: "ours" }).files).toEqual(fileWith("mug", "Milk"));
    expect(workedMs()).toBeLessThan(2000);
  },
);
