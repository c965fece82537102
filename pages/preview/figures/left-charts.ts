import type { FigureSpec } from "#/contracts/chat-data/figure";
import { ChartFrame } from "./chart-frame";

/** More would take too much memory. */
const mostLeft = 4;
const longestMs = 300_000;

const left = new Map<
  FigureSpec,
  { readonly frame: ChartFrame; readonly timer: ReturnType<typeof setTimeout> }
>();
let shelf: HTMLElement | undefined;

/** The frame that shows a figure: that of a moment ago, when one only comes back to it, or a new one. */
export function openChart(figure: FigureSpec, network: readonly string[]): ChartFrame {
  const known = left.get(figure);
  if (!known) return new ChartFrame(network);
  clearTimeout(known.timer);
  left.delete(figure);
  // It can have ended meanwhile.
  return known.frame.$.state$.peek() === "drawn" ? known.frame : new ChartFrame(network);
}

/** Keeps a chart that is scrolled out of sight for a while, since drawing it anew takes a second or more. */
export function leaveChart(figure: FigureSpec, frame: ChartFrame): void {
  drop(figure);
  if (frame.$.state$.peek() !== "drawn" || !canMove(frame.element)) return frame.dispose();
  const { clientWidth, clientHeight } = frame.element;
  shelf ??= document.body.appendChild(document.createElement("div"));
  shelf.inert = true;
  shelf.style.cssText = `position: fixed; left: -10000px; width: ${clientWidth}px; height: ${clientHeight}px`;
  moveFrame(frame.element, shelf);
  left.set(figure, { frame, timer: setTimeout(() => drop(figure), longestMs) });
  for (const [oldest] of [...left].slice(0, -mostLeft)) drop(oldest);
}

function drop(figure: FigureSpec): void {
  const known = left.get(figure);
  clearTimeout(known?.timer);
  known?.frame.dispose();
  left.delete(figure);
}

/** A frame that is taken out and put in again loads anew, in browsers that can't move it. */
export function moveFrame(element: HTMLElement, place: HTMLElement): void {
  if (element.isConnected && canMove(place)) place.moveBefore(element, null);
  else place.append(element);
}

interface Movable {
  moveBefore(node: Node, child: Node | null): void;
}

function canMove<Place extends Element>(place: Place): place is Place & Movable {
  return "moveBefore" in place;
}
