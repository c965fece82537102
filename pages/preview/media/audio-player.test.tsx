import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { AudioPlayer } from "./audio-player";

const i18n = await createPageI18n("en");
afterEach(cleanup);

test("a sound that one has begun just before it may load plays once it does", async () => {
  onTestFinished(
    replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: "https://own.test" } } }),
  );
  onTestFinished(() => void vi.restoreAllMocks());
  let load!: () => void;
  vi.spyOn(globalThis, "fetch").mockReturnValue(
    new Promise((resolve) => (load = () => resolve(new Response("OggS....")))),
  );
  // An element that gets its source right after this forgets that it plays, and tells nobody.
  vi.spyOn(HTMLMediaElement.prototype, "play").mockRejectedValue(new DOMException("", "AbortError"));
  const { container } = render(
    <I18nProvider i18n={i18n}>
      <AudioPlayer address="https://own.test/tea.ogg" />
    </I18nProvider>,
  );
  fireEvent.click(screen.getAllByRole("button", { name: "Play" })[0]!);
  load();
  const sound = container.querySelector("audio")!;
  await waitFor(() => expect(sound.src).toBe("https://own.test/tea.ogg"));
  expect(sound.autoplay).toBe(true);
});
