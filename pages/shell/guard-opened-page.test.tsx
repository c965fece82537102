/*
 * Opens addresses one after another on a stopped clock and checks whether presses on a button
 * count after given pauses.
 */
import { expect, onTestFinished, test } from "vitest";
import { countsAfter, stopClock, type, wait } from "#/pages/client/test-presses";
import { guardOpenedPage } from "./guard-opened-page";

test("a page takes presses at once, but where a single one does harm not from somebody who clicks or types on", () => {
  stopClock();
  const button = document.body.appendChild(document.createElement("button"));
  onTestFinished(() => button.remove());
  const open = (address: string) => {
    // Lets any wait from the address before run out, so that the cases don't touch each other.
    wait(10_000);
    guardOpenedPage(new URL(address, location.origin));
  };
  const counts = (...pauses: readonly number[]) => pauses.map((ms) => countsAfter(ms, button));

  for (const address of ["/", "/chat", "/chat/some?workflow=mine", "/workflows/mine", "/invite?code=some"]) {
    open(address);
    expect([address, ...counts(10)]).toEqual([address, true]);
  }
  // The path is decoded and put in lower case before it is compared, so `%73`, an "s", hides
  // nothing.
  const harmful = [
    "/chat?prompt=Send",
    "/chat/some?tool=@evil/tool",
    "/try/@evil/tool",
    "/Chat/Connect",
    "/secret%73",
  ];
  for (const address of harmful) {
    open(address);
    // The second 900 fails because the refused press before it began the wait again.
    expect([address, ...counts(900, 900, 1100, 50)]).toEqual([address, false, false, true, true]);
  }

  open("/secrets");
  wait(900);
  type(button, "a");
  expect(counts(200)).toEqual([false]);
  wait(4000);
  document.dispatchEvent(new Event("visibilitychange"));
  expect(counts(100, 1100)).toEqual([false, true]);
  // A press has counted by now, so coming back to the page starts no new wait.
  document.dispatchEvent(new Event("visibilitychange"));
  expect(counts(50)).toEqual([true]);
});
