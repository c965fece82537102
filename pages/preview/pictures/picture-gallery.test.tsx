/*
 * Checks that a gallery of 1000 pictures mounts only a small part of them, both as tiles and in
 * the viewer.
 */
import { fireEvent, screen } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { PictureGallery } from "./picture-gallery";

test("of thousands of pictures those are there that one sees or comes to next", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const pictures = Array.from({ length: 1000 }, (_, index) => ({ url: `https://a.test/${index}.png` }));
  const places = [...pictures.keys()];
  renderInEnglish(<PictureGallery pictures={pictures} places={places} testId="picture" />);
  const shown = screen.getAllByTestId("picture");
  // As many as one step of the gallery's InSteps.
  expect(shown).toHaveLength(20);
  fireEvent.click(shown[10]!);
  // The viewer comes by a lazy import, so its pictures must be awaited.
  expect(await screen.findAllByTestId("picture-preview")).toHaveLength(31);
});
