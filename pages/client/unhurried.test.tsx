import { expect, onTestFinished, test, vi } from "vitest";
import { frameEntry } from "./keep-keyboard";
import { activate, click, enter, type } from "./test-presses";
import { seeMs, unhurried } from "./unhurried";

const clickTwice = (place: Element) => click(place, 2);

/** It runs on from case to case, and all of it is over for the tests that follow in this window. */
let time = performance.now() - 1_000_000;

interface Scene {
  readonly button: HTMLElement;
  readonly other: HTMLElement;
  readonly link: HTMLElement;
  readonly wait: (ms: number) => void;
}
type Press = (place: Element) => void;

test.each<[string, (scene: Scene) => unknown, Press[], Press[]]>([
  ["it has come", ({ button }) => unhurried(button), [click, enter, activate], []],
  ["it says something else", ({ button }) => button.append("!"), [click, enter, activate], []],
  ["one has pressed a link", ({ link }) => click(link), [click, enter], []],
  ["one has pressed a link by a key", ({ link }) => enter(link), [click, enter], []],
  [
    "the Tab key has led on from a link",
    ({ link, wait }) => {
      click(link);
      wait(seeMs - 1);
      type(link, "Tab");
    },
    [enter],
    [activate],
  ],
  [
    "the Tab key has led further",
    ({ link, wait }) => {
      click(link);
      for (let step = 0; step < 3; step++) {
        wait(seeMs - 1);
        type(link, "Tab");
      }
    },
    [],
    [click, enter],
  ],
  [
    "one has pressed something in a frame",
    ({ link }) => link.dispatchEvent(new CustomEvent(frameEntry, { bubbles: true })),
    [click, enter],
    [],
  ],
  ["the keys have left a frame", () => dispatchEvent(new Event("focus")), [enter], [click, activate]],
  ["one has pressed another such button", ({ other }) => click(other), [clickTwice], [click, enter]],
  ["one has read", () => {}, [], [click, enter, activate]],
])("a button that waits to be seen: %s", async (_, happen, late, atOnce) => {
  const now = vi.spyOn(performance, "now").mockImplementation(() => time);
  const places = ["a", "button", "button"].map((name) =>
    document.body.appendChild(document.createElement(name)),
  );
  onTestFinished(() => {
    now.mockRestore();
    for (const place of places) place.remove();
  });
  const [link, button, other] = places as [HTMLElement, HTMLElement, HTMLElement];
  const pressed = vi.fn();
  button.addEventListener("click", pressed);
  for (const each of [button, other]) unhurried(each);
  const wait = (ms: number) => void (time += ms);
  const countsAfter = (ms: number, way: Press) => {
    wait(ms);
    pressed.mockClear();
    way(button);
    return pressed.mock.calls.length === 1;
  };
  for (const way of [...late, ...atOnce]) {
    wait(10 * seeMs);
    await happen({ button, other, link, wait });
    await Promise.resolve(); // a change of words is told later
    const isLate = late.includes(way);
    const counts = [countsAfter(seeMs - 1, way), countsAfter(seeMs - 1, way)];
    expect([way.name, ...counts]).toEqual([way.name, !isLate, !isLate]);
    expect([way.name, countsAfter(seeMs, way === clickTwice ? click : way)]).toEqual([way.name, true]);
  }
});
