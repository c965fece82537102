import { expect, onTestFinished, test, vi } from "vitest";
import { click, type } from "#/pages/client/test-presses";
import { guardOpenedPage } from "./guard-opened-page";

test("a page takes presses at once, but where a single one does harm not from somebody who clicks or types on", () => {
  const now = vi.spyOn(performance, "now");
  const button = document.body.appendChild(document.createElement("button"));
  onTestFinished(() => {
    now.mockRestore();
    button.remove();
  });
  const pressed = vi.fn();
  button.addEventListener("click", pressed);
  let start = performance.now() - 1_000_000; // all of it is over for the tests that follow in this window
  const open = (address: string) => {
    now.mockReturnValue((start += 10_000));
    guardOpenedPage(new URL(address, location.origin));
  };
  const countsAt = (ms: number) => {
    now.mockReturnValue(start + ms);
    pressed.mockClear();
    click(button);
    return pressed.mock.calls.length === 1;
  };

  for (const address of ["/", "/chat", "/chat/some?workflow=mine", "/workflows/mine", "/invite?code=some"]) {
    open(address);
    expect([address, countsAt(10)]).toEqual([address, true]);
  }
  const harmful = [
    "/chat?prompt=Send",
    "/chat/some?tool=@evil/tool",
    "/try/@evil/tool",
    "/Chat/Connect",
    "/secret%73",
  ];
  for (const address of harmful) {
    open(address);
    expect([address, ...[900, 1800, 2900, 2950].map(countsAt)]).toEqual([address, false, false, true, true]);
  }

  open("/secrets");
  now.mockReturnValue(start + 900);
  type(button, "a");
  expect(countsAt(1100)).toBe(false);
  now.mockReturnValue(start + 5000);
  document.dispatchEvent(new Event("visibilitychange"));
  expect([5100, 6200].map(countsAt)).toEqual([false, true]);
  document.dispatchEvent(new Event("visibilitychange"));
  expect(countsAt(6250)).toBe(true);
});
