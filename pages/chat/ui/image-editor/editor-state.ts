import type { Picture } from "#/pages/preview/pictures/picture";
import { editTools, type ImageEditTool } from "./edit-tools";
import type { EditAnswer } from "./editor-conversation";
import { type MaskStroke, toTurns, turnStrokes } from "./mask-strokes";
import type { OutpaintChoice, OutpaintRatio } from "./outpaint-frame";
import type { Point } from "./size";

export interface EditorPictures {
  readonly pictures: readonly Picture[];
  readonly index: number;
}

/** What the user does to one picture. It goes when another one is shown. */
interface Touches {
  readonly tool: ImageEditTool;
  readonly strokes: readonly MaskStroke[];
  /** Strokes that were taken back, the last one first to return. */
  readonly undone: readonly MaskStroke[];
  readonly outpaint: OutpaintChoice;
}

export interface EditorState extends EditorPictures, Touches {
  /** Quarter turns by picture. */
  readonly turns: ReadonlyMap<string, number>;
  readonly prompt: string;
  readonly brushSize: number;
  /** The user's message whose answer is to bring a picture. */
  readonly awaited?: string | undefined;
  /** Why the last answer has brought none. */
  readonly errorText?: string | undefined;
}

export type EditorEvent =
  /** The user wants to edit one of these pictures, which the editor may have already. */
  | ({ readonly type: "open" } & EditorPictures)
  | { readonly type: "show"; readonly index: number }
  | { readonly type: "write"; readonly prompt: string }
  | { readonly type: "choose-tool"; readonly tool: ImageEditTool }
  | { readonly type: "turn"; readonly quarters: number }
  | { readonly type: "begin-stroke"; readonly point: Point }
  | { readonly type: "draw"; readonly points: readonly Point[] }
  | { readonly type: "undo" }
  | { readonly type: "redo" }
  | { readonly type: "clear" }
  | { readonly type: "choose-brush"; readonly size: number }
  | { readonly type: "choose-ratio"; readonly ratio: OutpaintRatio }
  | { readonly type: "drag-frame"; readonly choice: Pick<OutpaintChoice, "frame" | "offset"> }
  | { readonly type: "sent"; readonly userMessageId: string }
  /** The answer has ended, or has brought pictures. */
  | ({ readonly type: "answered"; readonly userMessageId: string } & EditAnswer);

const untouched: Touches = { tool: "smart", strokes: [], undone: [], outpaint: { ratio: "origin" } };

/** All of them stand small beside the one that is edited. An answer can name thousands. */
const mostAtOnce = 100;

function partAround({ pictures, index }: EditorPictures): EditorPictures {
  const from = Math.max(0, Math.min(index - mostAtOnce / 2, pictures.length - mostAtOnce));
  return { pictures: pictures.slice(from, from + mostAtOnce), index: index - from };
}

export function openEditor(opened: EditorPictures): EditorState {
  const { pictures, index } = partAround(opened);
  return {
    ...untouched,
    pictures,
    index: fitIndex(index, pictures.length),
    turns: new Map(),
    prompt: "",
    brushSize: 52,
  };
}

export function reduceEditor(state: EditorState, event: EditorEvent): EditorState {
  const { strokes, undone } = state;
  switch (event.type) {
    case "open": {
      const places = placesOf(state.pictures);
      const { pictures, index } = partAround(event);
      const known = pictures.map((picture) => places.get(imageIdentity(picture)));
      if (!known.includes(undefined)) return showPicture(state, known[index] ?? 0);
      return { ...openEditor(event), prompt: state.prompt, brushSize: state.brushSize };
    }
    case "show":
      return showPicture(state, event.index);
    case "write":
      return { ...state, prompt: event.prompt };
    case "choose-tool":
      return { ...state, tool: event.tool };
    case "turn":
      return turnPicture(state, event.quarters);
    case "begin-stroke": {
      const stroke = { size: state.brushSize, points: [event.point] };
      return { ...state, strokes: [...strokes, stroke], undone: [] };
    }
    case "draw": {
      const stroke = strokes.at(-1);
      if (!stroke) return state;
      const points = [...stroke.points, ...event.points];
      return { ...state, strokes: strokes.with(-1, { ...stroke, points }) };
    }
    case "undo":
      return { ...state, strokes: strokes.slice(0, -1), undone: [...undone, ...strokes.slice(-1)] };
    case "redo":
      return { ...state, strokes: [...strokes, ...undone.slice(-1)], undone: undone.slice(0, -1) };
    case "clear":
      return { ...state, strokes: [], undone: [] };
    case "choose-brush":
      return { ...state, brushSize: event.size };
    case "choose-ratio":
      return { ...state, outpaint: { ratio: event.ratio } };
    case "drag-frame":
      return { ...state, outpaint: { ratio: state.outpaint.ratio, ...event.choice } };
    case "sent":
      return { ...state, awaited: event.userMessageId, errorText: undefined };
    case "answered":
      if (state.awaited !== event.userMessageId) return state;
      return { ...takePictures(state, event.pictures), errorText: event.errorText };
  }
}

/** What the user has to do before the edit can be asked for, if anything. */
export function missingForEdit({ tool, prompt, strokes }: Pick<EditorState, "tool" | "prompt" | "strokes">) {
  const { needsPrompt, needsMask } = editTools[tool];
  if (needsPrompt && !prompt.trim()) return "imageEditor.messages.promptRequired";
  return needsMask && strokes.length === 0 ? "imageEditor.messages.selectionRequired" : undefined;
}

/** By which a picture is known again. */
export function imageIdentity({ url, attachment }: Picture): string {
  return attachment?.path || attachment?.url || url;
}

/** Where one first finds each picture. */
function placesOf(pictures: readonly Picture[]): Map<string, number> {
  return new Map(pictures.map((picture, index) => [imageIdentity(picture), index] as const).toReversed());
}

/** Quarter turns of the picture that is shown. */
export function shownTurns({ pictures, index, turns }: EditorState): number {
  const picture = pictures[index];
  return (picture && turns.get(imageIdentity(picture))) ?? 0;
}

function showPicture(state: EditorState, index: number): EditorState {
  return index === state.index ? state : { ...state, ...untouched, index };
}

function turnPicture(state: EditorState, quarters: number): EditorState {
  const picture = state.pictures[state.index];
  if (!picture) return state;
  return {
    ...state,
    turns: new Map(state.turns).set(imageIdentity(picture), toTurns(shownTurns(state) + quarters)),
    strokes: turnStrokes(state.strokes, quarters),
    undone: turnStrokes(state.undone, quarters),
    outpaint: { ratio: state.outpaint.ratio },
  };
}

/** Shows the last of the pictures, and adds those that the editor doesn't have yet. */
function takePictures(state: EditorState, found: readonly Picture[]): EditorState {
  const pictures = [...state.pictures];
  const places = placesOf(pictures);
  let { index } = state;
  for (const picture of found.slice(-mostAtOnce)) {
    const identity = imageIdentity(picture);
    index = places.get(identity) ?? pictures.push(picture) - 1;
    places.set(identity, index);
  }
  return showPicture({ ...state, pictures, awaited: undefined }, index);
}

function fitIndex(index: number, length: number): number {
  return Math.max(0, Math.min(index || 0, length - 1));
}
