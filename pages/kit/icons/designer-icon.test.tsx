/*
 * Renders icons with the worker, the message channel and `fetch` replaced, and checks which
 * addresses are asked, what is drawn and when the fallback appears. A foreign picture goes through
 * `PictureWorker`, which reads it and posts an address or an error text back over `OpenChannel`.
 * The first test gives one mounted component a new `src` again and again, so its steps depend on
 * their order and share the `fetch` mock.
 */
import { fireEvent, render, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { noop } from "#/base/noop";
import { replaceDeployment } from "#/pages/client/deployment";
import { readForeignPicture } from "#/pages/client/pictures/foreign-picture";
import { publishedIconOf } from "#/pages/client/published-icons";
import { askStrangerInTurn } from "#/pages/client/turns-of-strangers";
import { DesignerIcon } from "./designer-icon";

/** The beginning of one. */
const smallPicture = "GIF89a\x01\0\x01\0";

/** Does what those do that read pictures and give files their addresses. */
class PictureWorker extends EventTarget {
  /**
   * A failed read is posted as text; thrown here, it would never reach the port, and the asker
   * would go on waiting.
   */
  async postMessage(asked: string | Blob, [port]: [MessagePort]) {
    const isFile = asked instanceof Blob;
    const read = (address: string) => askStrangerInTurn((limit) => readForeignPicture(address, limit));
    port.postMessage(isFile ? URL.createObjectURL(asked) : await read(asked).catch(String));
  }
}

/** Hands files over, which the one of Node can't. */
class OpenChannel {
  /**
   * `port2` looks up `onmessage` at each message, so a handler that is set after construction
   * still gets it.
   */
  readonly port1 = { onmessage: noop as (event: object) => void, close: noop };
  readonly port2 = { postMessage: (data: unknown) => this.port1.onmessage({ data }) };
}

test("whoever hosts the icon of a stranger's package learns neither who looks nor where from", async () => {
  vi.stubGlobal("Worker", PictureWorker);
  vi.stubGlobal("MessageChannel", OpenChannel);
  const storage = "https://files.test";
  onTestFinished(replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: storage } } }));
  const fetched = vi.spyOn(globalThis, "fetch").mockImplementation(async () => {
    return new Response(new Blob([smallPicture], { type: "image/gif" }));
  });
  const { container, rerender } = render(<DesignerIcon src="https://stranger.test/my-pin" fallback="None" />);
  expect([container.textContent, fetched.mock.calls]).toEqual(["None", []]); // the assistant may have named it
  const [small, endless] = ["icon", "large"].map((name) =>
    publishedIconOf(`https://stranger.test/${name}.gif`),
  );
  rerender(<DesignerIcon src={small!} />);
  await waitFor(() => expect(container.querySelector("img")?.src).toMatch(/^blob:/));
  // Comparing the whole list also proves that the unpublished address before it was never asked.
  expect(fetched.mock.calls).toEqual([
    [
      "https://stranger.test/icon.gif",
      { credentials: "omit", referrerPolicy: "no-referrer", signal: expect.any(AbortSignal) },
    ],
  ]);
  rerender(<DesignerIcon src={`${storage}/icon.gif`} />);
  expect(container.querySelector("img")?.src).toBe(`${storage}/icon.gif`);

  // The body closes at the 101st pull, after 100 MB, so the test ends even if nothing stops the
  // reading.
  let count = 0;
  const large = {
    pull: (body: ReadableStreamDefaultController) =>
      ++count > 100 ? body.close() : body.enqueue(new Uint8Array(1e6)),
  };
  fetched.mockImplementation(async () => new Response(new ReadableStream(large)));
  rerender(<DesignerIcon src={endless!} fallback="None" />);
  // An empty element stands there during the read, so this text can only come from the failure.
  await waitFor(() => expect(container.textContent).toBe("None"));
  expect(count).toBeLessThan(100); // one that never ends would fill the disk
});

test("a vast picture as the icon of a package in our storage is read before it is drawn", async () => {
  vi.stubGlobal("Worker", PictureWorker);
  const storage = "https://files.test";
  onTestFinished(replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: storage } } }));
  const fetched = vi.spyOn(globalThis, "fetch").mockResolvedValue(new Response(smallPicture));
  const { container } = render(<DesignerIcon src={`${storage}/vast.png`} />);
  const image = container.querySelector("img")!;
  // The size and the load event are given by hand: 400 million pixels.
  Object.defineProperties(image, { naturalWidth: { value: 20_000 }, naturalHeight: { value: 20_000 } });
  fireEvent.load(image);
  expect(image.hasAttribute("src")).toBe(false);
  // The element is looked up anew, since reading first puts another in place of `image`.
  await waitFor(() => expect(container.querySelector("img")?.src).toBe(`${storage}/vast.png`));
  expect(fetched).toHaveBeenCalledOnce();
});

test("the name of an icon that is as long as a book is none", () => {
  const fetched = vi.spyOn(globalThis, "fetch");
  // These 300,009 characters exceed the limit of 10,000, so the fallback is there at once, without
  // waiting.
  const { container } = render(<DesignerIcon src={`:carbon:${"add".repeat(1e5)}:`} fallback="None" />);
  expect(container.textContent).toBe("None");
  expect(fetched).not.toHaveBeenCalled();
});
