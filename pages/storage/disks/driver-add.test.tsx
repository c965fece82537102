/*
 * Checks how a folder's path becomes a name for the container, and then takes the mount dialog
 * through its outcomes. One mocked mountDriver serves the whole second test, so the order of its
 * steps matters: a taken name, a failure, a success during which the form is replaced, and an
 * answer that comes after the dialog has gone.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { toasts$ } from "#/pages/kit/toast";
import { containerNameFromHostPath, containerNamePattern } from "./container-name";
import { DriverAdd } from "./driver-add";

// The last two rows stand at the limit: one first character and up to 214 more make 215, and 216
// is too long.
test.each([
  ["/home/alex/Photos", "photos", true],
  ["C:\\Users\\Alex\\My.Files-2", "my.files-2", true],
  ["/home/alex/My Files", "my files", false],
  ["/home/alex/.hidden", ".hidden", false],
  ["/home/alex/", "", false],
  [`/${"a".repeat(215)}`, "a".repeat(215), true],
  [`/${"a".repeat(216)}`, "a".repeat(216), false],
])("the folder %s is called %s in the container, which may be: %s", (path, name, isRight) => {
  expect(containerNameFromHostPath(path)).toBe(name);
  expect(containerNamePattern.test(name)).toBe(isRight);
});

test("a disk is mounted under a free name, and the dialog stays until it is", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  // Only the first call fails; later ones succeed unless a step below says otherwise.
  const mountDriver = vi.fn(async () => {}).mockRejectedValueOnce(new Error("busy"));
  const close = vi.fn();
  const dialog = (initialHostPath: string) => (
    <DriverAdd
      initialHostPath={initialHostPath}
      drivers={[{ hostPath: "/photos", containerDirName: "photos" }]}
      mountDriver={mountDriver}
      removeDriver={async () => {}}
      selectFolder={async () => "/home/alex/Music"}
      onCancel={close}
    />
  );
  const { rerender, unmount } = renderInEnglish(dialog("/home/alex/Photos"));
  const mount = () => fireEvent.click(screen.getByRole("button", { name: "Mount" }));
  // "Photos" becomes "photos", which the mounted disk already has, so mountDriver isn't reached.
  mount();
  expect(toasts$.peek().at(-1)?.content).toBe("photos is already exists");
  expect(mountDriver).not.toHaveBeenCalled();

  fireEvent.click(screen.getByRole("button", { name: "Click the folder icon to select a host path" }));
  await screen.findByDisplayValue("/home/alex/Music");
  mount();
  await waitFor(() => expect(toasts$.peek().at(-1)?.content).toBe("busy"));
  expect(close).not.toHaveBeenCalled();
  // The empty path changes the form's key, so the form that started the mount is gone before the
  // mount ends. The dialog must close all the same.
  mountDriver.mockImplementationOnce(async () => rerender(dialog(""))); // it isn't proposed any more
  mount();
  await waitFor(() => expect(close).toHaveBeenCalled());
  expect(mountDriver).toHaveBeenLastCalledWith({ hostPath: "/home/alex/Music", containerDirName: "music" });

  // By the time a slow service answers, another dialog may be open in its place.
  rerender(dialog("/home/alex/Films"));
  // Holds the third mount open until the test calls answer.
  let answer = () => {};
  mountDriver.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  mount();
  await waitFor(() => expect(mountDriver).toHaveBeenCalledTimes(3));
  unmount();
  answer();
  // A timer runs after the promise callbacks that are waiting, so a wrong call of close would have
  // happened by now.
  await new Promise((resolve) => setTimeout(resolve));
  // The one call is from the successful mount of Music.
  expect(close).toHaveBeenCalledOnce();
  // The toasts are shared by the module and would outlast this test.
  toasts$.set([]);
});
