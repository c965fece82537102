import { expect, test } from "vitest";
import { readImageReferenceDrop, setImageReferenceDrag } from "./image-reference-drag";

test("only what was dragged in a window of ours is an image of the conversation", () => {
  const own = new DataTransfer();
  setImageReferenceDrag(own, [{ url: "https://own.test/tea.png" }]);
  expect(readImageReferenceDrop(own)).toEqual([{ url: "https://own.test/tea.png", display: "inline" }]);

  // What is dropped here loads at once, and an address can carry out anything.
  const foreign = new DataTransfer();
  for (const type of own.types.slice(0, 1)) foreign.setData(type, own.getData(type));
  expect(readImageReferenceDrop(foreign)).toEqual([]);
});
