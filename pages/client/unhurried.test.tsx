/*
 * Runs each happening against several ways of pressing a guarded button, on a clock that only the
 * test moves. Ways listed first must be refused until one has had time to look; those listed
 * second must count at once. One row thus covers both sides of a rule.
 */
import { expect, onTestFinished, test } from "vitest";
import { frameEntry } from "./foreign-documents/keep-keyboard";
import { activate, click, countsAfter, enter, stopClock, type, wait } from "./test-presses";
import { seeMs, unhurried } from "./unhurried";

const clickTwice = (place: Element) => click(place, 2);

interface Scene {
  readonly button: HTMLElement;
  readonly other: HTMLElement;
  readonly link: HTMLElement;
}
type Press = (place: Element) => void;

test.each<[string, (scene: Scene) => unknown, Press[], Press[]]>([
  ["it has come", ({ button }) => unhurried(button), [click, enter, activate], []],
  ["it says something else", ({ button }) => button.append("!"), [click, enter, activate], []],
  ["one has pressed a link", ({ link }) => click(link), [click, enter], []],
  ["one has pressed a link by a key", ({ link }) => enter(link), [click, enter], []],
  [
    "the Tab key has led on from a link",
    ({ link }) => {
      // The Tab comes 699 ms after the click, just soon enough to count as led on from it. Enter
      // is then refused, while a bare click, which has no click count, passes.
      click(link);
      wait(seeMs - 1);
      type(link, "Tab");
    },
    [enter],
    [activate],
  ],
  [
    "the Tab key has led further",
    ({ link }) => {
      click(link);
      // Only the first Tab falls within 700 ms of the click. By the third, 1398 ms have passed
      // since that first one, so Enter counts too.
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
  stopClock();
  const places = ["a", "button", "button"].map((name) =>
    document.body.appendChild(document.createElement(name)),
  );
  onTestFinished(() => places.forEach((place) => place.remove()));
  const [link, button, other] = places as [HTMLElement, HTMLElement, HTMLElement];
  for (const each of [button, other]) unhurried(each);
  for (const way of [...late, ...atOnce]) {
    // Outlasts the time begun by `unhurried` and by the way tried before, so that only this
    // happening matters.
    wait(10 * seeMs);
    await happen({ button, other, link });
    await Promise.resolve(); // a change of words is told later
    const isLate = late.includes(way);
    // A refused press begins the time anew: the second comes 1398 ms after the happening, yet only
    // 699 ms after the first, and is refused as well.
    const counts = [seeMs - 1, seeMs - 1].map((ms) => countsAfter(ms, button, way));
    expect([way.name, ...counts]).toEqual([way.name, !isLate, !isLate]);
    // After a full 700 ms a press counts. A double click would be refused however long one waits,
    // so a single one takes its place.
    expect([way.name, countsAfter(seeMs, button, way === clickTwice ? click : way)]).toEqual([
      way.name,
      true,
    ]);
  }
});
