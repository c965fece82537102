/*
 * Draws the same generated flow either on the designer's canvas or as plain React Flow boxes and
 * lines, and measures in the browser what drawing, gestures and a run event cost. `open` comes
 * first and expects a freshly loaded page, as it makes a new React root each time. `move` and
 * `drag` then send DOM events to whichever canvas stands there and time the frames between them.
 * `tellRun` goes to the store behind the canvas instead, which `drawOurs` leaves in `designer`, so
 * it needs an `open("ours")` on the same page.
 */
import { ReactFlow, useEdgesState, useNodesState } from "@xyflow/react";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { guestUser } from "#/pages/client/user-profile";
import { createDesignerSections } from "#/pages/designer/blocks/designer-sections";
import { DesignerCanvas } from "#/pages/designer/canvas/designer-canvas";
import { SectionViewsContext } from "#/pages/designer/canvas/sections/section-view";
import { sectionViews } from "#/pages/designer/canvas/sections/section-views";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { UserProfileContext } from "#/pages/session/use-user-profile";
import { WebStoreProvider } from "#/pages/session/web-store-provider";
import { createPageI18n } from "#/texts/page-texts";

// A large flow on our canvas, and as many plain boxes and lines on the bare one.

const nodeCount = 1000;
/**
 * 1,000 nodes in 32 columns fill 31 rows and put 8 in the last. `n33` is in the second column of
 * the second row, at x 600 and y 400.
 */
const columns = 32;

interface BoxedNode {
  readonly id: string;
  readonly position: { readonly x: number; readonly y: number };
  /** Those before it, from which it takes. */
  readonly sources: readonly string[];
}

/** 1,500 links: one to each node, and another one to every second. */
const nodes: readonly BoxedNode[] = Array.from({ length: nodeCount }, (_, index) => ({
  id: `n${index}`,
  position: { x: (index % columns) * 600, y: Math.floor(index / columns) * 400 },
  sources: [index - 1, index % 2 === 0 ? index - columns : -1]
    .map((source) => (source + nodeCount) % nodeCount)
    .map((source) => `n${source}`)
    .slice(0, index % 2 === 0 ? 2 : 1),
}));

let designer: DesignerStore;

/**
 * Writes the boxes as project files, with one task that they all share and their places in a file
 * of its own, and has a designer opened from them.
 */
async function drawOurs(): Promise<ReactNode> {
  const texts = nodes.map(({ id, sources }) => {
    // The first source feeds input `a`, the second `b`: `n34` takes from `n33` and from `n2`,
    // which is right above it. The first row wraps around to the end, so `n0` takes from `n999`
    // and `n968`.
    const links = sources.map(
      (source, index) => `{handle: ${"ab"[index]}, from_node: [{node_id: ${source}, output_handle: out}]}`,
    );
    return `  - {node_id: ${id}, title: Node ${id}, task: self::sum, inputs_from: [${links.join(", ")}]}`;
  });
  const places = nodes.map(({ id, position }) => [id, { rfNode: { position } }]);
  const opened = await openTestDesigners(
    {
      "tasks/sum/task.zv.yaml":
        "inputs_def: [{handle: a, json_schema: {type: string}}, {handle: b, json_schema: {type: number}}]\noutputs_def: [{handle: out}]",
      "flows/main/flow.zv.yaml": `nodes:\n${texts.join("\n")}`,
      "flows/main/.flow.ui.zv.json": JSON.stringify({ nodes: Object.fromEntries(places) }),
    },
    { createSections: createDesignerSections },
  );
  designer = opened.open();
  return (
    <SectionViewsContext value={sectionViews}>
      <DesignerCanvas designer={designer} />
    </SectionViewsContext>
  );
}

function BareCanvas() {
  // React Flow only reports changes to nodes that are handed in. Without this state, which applies
  // them, a dragged box would stay where it is.
  const [boxes, , changeBoxes] = useNodesState(
    nodes.map(({ id, position }) => ({ id, position, data: { label: id } })),
  );
  const [lines, , changeLines] = useEdgesState(
    nodes.flatMap(({ id, sources }) =>
      sources.map((source) => ({ id: `${source}-${id}`, source, target: id })),
    ),
  );
  return (
    <ReactFlow
      panOnScroll
      minZoom={0.1}
      nodes={boxes}
      edges={lines}
      onNodesChange={changeBoxes}
      onEdgesChange={changeLines}
    />
  );
}

const kinds = { ours: drawOurs, baseline: async (): Promise<ReactNode> => <BareCanvas /> };
export type Kind = keyof typeof kinds;

const i18n = createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });
showTheme(theme);

/** Draws the flow, and answers how long that took until it was painted, in milliseconds. */
export async function open(kind: Kind): Promise<number> {
  // Texts and view are awaited before the clock starts, so that reading the project files doesn't
  // count as drawing.
  const texts = await i18n;
  const view = await kinds[kind]();
  const start = performance.now();
  createRoot(document.getElementById("root")!).render(
    <ThemeProvider theme={theme} i18n={texts}>
      <UserProfileContext value={guestUser}>
        <WebStoreProvider>
          <MemoryRouter>
            <div style={{ height: "100vh" }}>{view}</div>
          </MemoryRouter>
        </WebStoreProvider>
      </UserProfileContext>
    </ThemeProvider>,
  );
  // React Flow draws a link once it has measured the nodes at its ends, so the first link shows
  // that boxes have been laid out. A flow without links would keep this waiting forever.
  do await new Promise(requestAnimationFrame);
  while (!document.querySelector(".react-flow__edge"));
  // The loop ends within a frame's callback, before that frame is painted. A timer's task comes
  // after the callback, which gives the painting its place in the measured time.
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}

const pane = () => document.querySelector(".react-flow__pane")!;
/**
 * React Flow drags with d3-drag, which listens for moves and the release on the event's `view`.
 * That must therefore be the window, and the events must bubble to reach it.
 */
const middle = { clientX: 600, clientY: 400, bubbles: true, cancelable: true, view: globalThis.window };

const gestures = {
  pan: () => pane().dispatchEvent(new WheelEvent("wheel", { ...middle, deltaX: 15, deltaY: 8 })),
  /** Two fingers on a touchpad. */
  zoomOut: () => pane().dispatchEvent(new WheelEvent("wheel", { ...middle, deltaY: 14, ctrlKey: true })),
  zoomIn: () => pane().dispatchEvent(new WheelEvent("wheel", { ...middle, deltaY: -14, ctrlKey: true })),
};

/** Makes a gesture for some frames, and answers how long each of them took, in milliseconds. */
export async function move(gesture: keyof typeof gestures, count = 120): Promise<readonly number[]> {
  return frames(count, gestures[gesture]);
}

/** Drags a node that is in sight. */
export async function drag(): Promise<readonly number[]> {
  // Compares the end of the id, so something may stand before `n1`; `n11` and `n21` don't end that
  // way.
  const node = document.querySelector(".react-flow__node[data-id$=n1]")!;
  const head = node.querySelector(".zv-designer-node-handle") ?? node;
  const { x, y } = head.getBoundingClientRect();
  // Goes 2 px right and 1 px down with each step, from where the node was before the drag: step 0
  // is 5 px inside the corner, and the release at step 120 is 240 px further right and 120 px
  // further down.
  const at = (step: number) => ({ ...middle, buttons: 1, clientX: x + 5 + 2 * step, clientY: y + 5 + step });
  head.dispatchEvent(new MouseEvent("mousedown", at(0)));
  const times = await frames(120, (step) => node.dispatchEvent(new MouseEvent("mousemove", at(step))));
  node.dispatchEvent(new MouseEvent("mouseup", at(120)));
  return times;
}

async function frames(count: number, act: (step: number) => unknown): Promise<readonly number[]> {
  const times: number[] = [];
  // Frames are timed by the timestamps that the browser hands to their callbacks. Even an `act`
  // that costs nothing is thus listed with a whole frame, about 16.7 ms on a screen of 60 Hz; slow
  // work shows as a longer gap.
  let last = await new Promise(requestAnimationFrame);
  for (let step = 0; step < count; step++) {
    act(step);
    const now = await new Promise(requestAnimationFrame);
    times.push(now - last);
    last = now;
  }
  return times;
}

/** Tells one node how its run goes, and answers how many nodes and links that has changed on the page. */
export async function tellRun(): Promise<number> {
  // Whatever came into view has been drawn by then.
  while ((await changesWithin(500)).size > 0);
  designer.runStatus$.set("running");
  designer.nodes.peek("n1")!.run.start("job");
  return (await changesWithin(300)).size;
}

/** The nodes and links that change within some milliseconds; nothing stands for all around them. */
async function changesWithin(time: number): Promise<ReadonlySet<Element | null>> {
  const changed = new Set<Element | null>();
  const observer = new MutationObserver((records) => {
    for (const { target } of records) {
      // A changed text is reported with its text node, which has no `closest`, so its parent is
      // asked. Several changes inside one node count once, as the set holds the node itself.
      const element = target instanceof Element ? target : target.parentElement;
      changed.add(element?.closest(".react-flow__node, .react-flow__edge") ?? null);
    }
  });
  observer.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
  await new Promise((resolve) => setTimeout(resolve, time));
  observer.disconnect();
  return changed;
}
