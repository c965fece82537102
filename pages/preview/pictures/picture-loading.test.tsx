/*
 * Follows usePictureLoading and PictureImage together through failure, retry, vast sizes and
 * moving pictures. The tests fire load and error at the image by hand, and stub fetch where a
 * picture is read. The result is then seen in the image's src, alt and visibility. What comes of a
 * read arrives later, so those checks poll.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { PictureImage } from "./picture-image";
import { usePictureLoading } from "./picture-loading";
import { pictureSource } from "./picture-source";

/**
 * Puts the status into the alt text, where the tests can read it.
 */
function TestPicture({ url }: { readonly url: string }) {
  const picture = usePictureLoading(url);
  return <PictureImage picture={picture} alt={picture.isTooLarge ? "too large" : picture.status} />;
}

/**
 * Queries by role pass over what is invisible, as the image is while its picture is on the way,
 * hence hidden.
 */
const image = () => screen.getByRole<HTMLImageElement>("img", { hidden: true });

test("a picture that fails is asked for by its encoded address, and is saved from there", () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const url = "https://files.test/50% off.png";
  const { rerender } = render(<TestPicture url={url} />);
  expect(image().getAttribute("src")).toBe(url);
  fireEvent.error(image());
  expect(image().getAttribute("src")).toBe("https://files.test/50%25%20off.png");
  fireEvent.load(image());
  expect(image().alt).toBe("loaded");
  // The load event made the hook remember the address that worked.
  expect(pictureSource(url)).toBe("https://files.test/50%25%20off.png");
  // The state of the hook names its address, so a new one begins afresh without a remount.
  rerender(<TestPicture url="https://files.test/next.png" />);
  expect(image().getAttribute("src")).toBe("https://files.test/next.png");
});

test("a picture that fails under both addresses begins with its own again when there is a network", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const url = "https://files.test/100%.png";
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  render(<TestPicture url={url} />);
  // The first failure only moves on to the encoded address, so the status stays loading.
  fireEvent.error(image());
  expect(image().alt).toBe("loading");
  // No other address is left now, so the picture is read; the rejected fetch turns that into an
  // error.
  fireEvent.error(image());
  await expect.poll(() => image().alt).toBe("error");
  // Being online again drops the state. Neither address ever loaded, so none was remembered and
  // the picture's own comes first.
  act(() => void dispatchEvent(new Event("online")));
  expect([image().alt, image().getAttribute("src")]).toEqual(["loading", url]);
});

test.each([
  ["on the web", "https://files.test"],
  ["in our storage", "https://own.test"],
])(
  "a vast picture %s that nobody may read is told from one that isn't there, and not asked for again",
  async (_, place) => {
    onTestFinished(
      replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: "https://own.test" } } }),
    );
    vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
    const later = vi.spyOn(globalThis, "setTimeout");
    render(<TestPicture url={`${place}/panorama.png`} />);
    // The load handler takes the size from the image, so it must be set before the event: here 128
    // million points.
    Object.defineProperties(image(), { naturalWidth: { value: 16_000 }, naturalHeight: { value: 8000 } });
    fireEvent.load(image());
    await expect.poll(() => image().alt).toBe("too large");
    // 3000 is the first rest before a retry. A picture that is too large must not start one.
    expect(later).not.toHaveBeenCalledWith(expect.anything(), 3000);
  },
);

test("a photograph of very many points is there each time one comes to it", async () => {
  onTestFinished(
    replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: "https://own.test" } } }),
  );
  vi.spyOn(globalThis, "fetch").mockResolvedValue(new Response("GIF89a\x01\0\x01\0"));
  const url = "https://own.test/wall.jpg";
  // The unmount drops the hook's state but not what its modules hold, such as the size seen, so
  // the second round doesn't begin like the first.
  for (const time of ["first", "second"]) {
    const { unmount } = render(<TestPicture url={url} />);
    Object.defineProperties(image(), { naturalWidth: { value: 12_000 }, naturalHeight: { value: 9000 } });
    fireEvent.load(image());
    await expect.poll(() => image().getAttribute("src"), { message: time }).toBe(url);
    unmount();
  }
});

test("a vast picture that moves is read, though its address doesn't tell", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  // A new Response for each call, since a body can be read only once.
  vi.spyOn(globalThis, "fetch").mockImplementation(async () => new Response("GIF89a".padEnd(40)));
  render(<TestPicture url="https://files.test/moving" />);
  Object.defineProperties(image(), { naturalWidth: { value: 8000 }, naturalHeight: { value: 6000 } });
  fireEvent.load(image());
  // The answer to the fetch comes after the load event, so until then the picture counts as
  // loaded.
  expect(image().alt).toBe("loaded");
  await expect.poll(() => image().alt).toBe("error"); // nothing here makes it smaller
});

test("nothing of a picture is drawn while it is on its way, which would hold the window up", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  let tell!: (answer: Response) => void;
  // Keeps the fetch open until the test calls tell, so that the time in between can be looked at.
  vi.spyOn(globalThis, "fetch").mockReturnValue(new Promise((resolve) => (tell = resolve)));
  render(<TestPicture url="https://files.test/large.png" />);
  expect(image().style.visibility).toBe("hidden");
  Object.defineProperties(image(), { naturalWidth: { value: 4000 }, naturalHeight: { value: 4000 } });
  fireEvent.load(image());
  expect(image().style.visibility).toBe("hidden"); // it may move
  tell(new Response("\x89PNG".padEnd(40)));
  // The answer is no moving picture, so the image may be seen.
  await expect.poll(() => image().style.visibility).toBe("");
});
