import { fireEvent, render, screen } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { PictureGallery } from "./picture-gallery";

const i18n = await createPageI18n("en");

test("of thousands of pictures those are there that one sees or comes to next", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const pictures = Array.from({ length: 1000 }, (_, index) => ({ url: `https://a.test/${index}.png` }));
  const places = [...pictures.keys()];
  render(
    <I18nProvider i18n={i18n}>
      <PictureGallery pictures={pictures} places={places} testId="picture" />
    </I18nProvider>,
  );
  const shown = screen.getAllByTestId("picture");
  expect(shown).toHaveLength(20);
  fireEvent.click(shown[10]!);
  expect(await screen.findAllByTestId("picture-preview")).toHaveLength(31);
});
