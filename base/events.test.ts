/*
 * Drives callable events, the emitter and the bag through failing and self-ending members, and
 * compares what was heard or released with exact lists, so that order counts as well as presence.
 * A spy silences the console and counts the failures.
 */
import { expect, test, vi } from "vitest";
import { createEvent, sendEvent } from "./callable-event";
import { EventEmitter } from "./event-emitter";
import { DisposableBag } from "./lifetime";

const fail = () => {
  throw new Error("no");
};

test("a failing listener is logged and stops no other, and an ended one hears nothing more", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const heard: string[] = [];
  const hear = (text: string) => heard.push(text);

  const event = createEvent<string>();
  event(fail);
  event(() => event.off(hear));
  event.on(hear);
  event((text) => hear(`${text} last`));
  sendEvent(event, "event");
  // The array is filled from left to right: three remain once hear is gone, removing it again
  // finds nothing, and off() empties the event before the last size. The splice clears heard for
  // the emitter's part.
  expect([heard.splice(0), event.size(), event.off(hear), event.off(), event.size()]).toEqual([
    ["event last"],
    3,
    false,
    true,
    0,
  ]);

  const emitter = new EventEmitter<{ news: string; end: void }>();
  emitter.on("news", fail);
  emitter.once("news", hear);
  const stop = emitter.on("news", () => stop());
  emitter.on("news", (news) => hear(`${news} again`));
  for (const news of ["first", "second"]) emitter.emit("news", news);
  expect(heard.splice(0)).toEqual(["first", "first again", "second again"]);
  emitter.on("end", () => hear("end"));
  emitter.dispose();
  emitter.emit("news", "third");
  emitter.emit("end");
  expect(heard).toEqual([]);
  // One failure comes from the event and two from the emitter. Had dispose left fail subscribed,
  // "third" would add a fourth.
  expect(log).toHaveBeenCalledTimes(3);
});

test("a bag releases last first, past failures, and at once after its end", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const released: string[] = [];
  const bag = new DisposableBag();
  const early = bag.add(() => released.push("early"));
  bag.add({ dispose: () => released.push("first") });
  bag.add(fail);
  bag.add(() => released.push("last"));
  // Released alone, it runs now and leaves the bag, so neither dispose runs it again.
  bag.release(early);
  bag.dispose();
  bag.dispose();
  bag.add(() => released.push("late"));
  expect([released, log.mock.calls.length]).toEqual([["early", "last", "first", "late"], 1]);
});
