/*
 * Covers a press on Play that comes while the player is still finding out whether it may load the
 * address. The fetch hangs until the test lets it answer, and by then the wish to play must have
 * reached the element as autoplay.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { AudioPlayer } from "./audio-player";

test("a sound that one has begun just before it may load plays once it does", async () => {
  // Makes the address count as own storage, whose beginning is read before the element gets a
  // source.
  onTestFinished(
    replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: "https://own.test" } } }),
  );
  let load!: () => void;
  vi.spyOn(globalThis, "fetch").mockReturnValue(
    new Promise((resolve) => (load = () => resolve(new Response("OggS....")))),
  );
  // An element that gets its source right after this forgets that it plays, and tells nobody.
  vi.spyOn(HTMLMediaElement.prototype, "play").mockRejectedValue(new DOMException("", "AbortError"));
  const { container } = renderInEnglish(<AudioPlayer address="https://own.test/tea.ogg" />);
  fireEvent.click(screen.getAllByRole("button", { name: "Play" })[0]!);
  load();
  const sound = container.querySelector("audio")!;
  await waitFor(() => expect(sound.src).toBe("https://own.test/tea.ogg"));
  expect(sound.autoplay).toBe(true);
});
