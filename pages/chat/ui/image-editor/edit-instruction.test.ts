/*
 * Checks the text that `buildImageEditPrompt` writes for the assistant, with real page texts
 * instead of mocked ones. The table covers the lines that depend on the request: outpainting,
 * region and instruction. The last test checks in two languages that `classifyLongText` finds the
 * user's own words again in the finished prompt.
 */
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { classifyLongText } from "../../render/long-text";
import { buildImageEditPrompt, type EditRequest } from "./edit-instruction";
import { layOutFrame, type OutpaintChoice } from "./outpaint-frame";

const i18n = await createPageI18n("en");
/**
 * Shares of the picture, not pixels: an `x` of 0.1 is expected as "left 10.0%".
 */
const bounds = { x: 0.1, y: 0.2, width: 0.25, height: 0.4 };
/**
 * Picture and room have the same size here. At 16:9 the height of 600 stays and the width grows to
 * about 1066.7, which leaves 133.3 on either side, or 16.7% of 800.
 */
const outpaint = (choice: OutpaintChoice) => {
  const stage = { width: 800, height: 600 };
  return { choice, layout: layOutFrame(stage, stage, choice) };
};
/**
 * 2400 characters, to show that a long prompt gets into the text uncut.
 */
const page = "A boat with a red sail. ".repeat(100);
/**
 * Twice the stage in each direction, so the 16:9 frame comes to about 2133 by 1200 pixels.
 */
const natural = { width: 1600, height: 1200 };

/** What follows the lines that tell of the mode, the tool and its input. */
test.each<[string, EditRequest, string[]]>([
  [
    "words alone",
    { tool: "smart", prompt: "At night" },
    ["Edit region: whole image.", "User instruction: At night"],
  ],
  [
    "a page of them",
    { tool: "smart", prompt: page },
    ["Edit region: whole image.", `User instruction: ${page}`],
  ],
  [
    "enhancing",
    { tool: "enhance", prompt: "At night" },
    ["Edit region: whole image.", "User instruction: Make this image clearer"],
  ],
  [
    "marks that a second picture shows",
    { tool: "erase", prompt: "At night", bounds, isAnnotated: true },
    [
      "Attachment note: the second image is a visual annotation. Only the highlighted red region may be edited; everything else must stay unchanged.",
      "Edit region: follow the highlighted area in the second image only. Everything outside the highlight must stay unchanged.",
      "User instruction: Process the image with the current mode (Erase).",
    ],
  ],
  [
    "marks without one",
    { tool: "inpaint", prompt: "A boat", bounds },
    ["Edit region (relative): left 10.0%, top 20.0%, width 25.0%, height 40.0%.", "User instruction: A boat"],
  ],
  [
    "a frame of a ratio",
    { tool: "outpaint", prompt: "", natural, outpaint: outpaint({ ratio: "16:9" }) },
    [
      "Outpaint size hint: target an output around 2133*1200 pixels, using supported Connector action fields or the prompt to express the size.",
      "Outpaint ratio: 16:9",
      "Outpaint expansion relative to the original image: left 16.7%, right 16.7%, top 0.0%, bottom 0.0%.",
      "Edit region: whole image.",
      "User instruction: Process the image with the current mode (Outpaint).",
    ],
  ],
  [
    "a dragged frame that is as large as the picture",
    {
      tool: "outpaint",
      prompt: "",
      outpaint: outpaint({ ratio: "1:1", frame: { width: 672, height: 504 } }),
    },
    ["Edit region: whole image.", "User instruction: Process the image with the current mode (Outpaint)."],
  ],
])("%s", (_, request, lines) => {
  // The first six lines are the same kind for each tool and are cut off. Whoever adds or removes
  // one of them in `buildImageEditPrompt` has to change this number.
  expect(buildImageEditPrompt(request, i18n.t$.value).split("\n").slice(6)).toEqual(lines);
});

// The line break in the prompt matters: the preview must give back both lines and nothing of the
// instructions before them.
test.each(["en", "zh-CN"] as const)("people read only what they have asked for, in %s", async (language) => {
  const { t$ } = await createPageI18n(language);
  const request = { tool: "smart", prompt: "At night.\nWith stars." } as const;
  expect(classifyLongText(buildImageEditPrompt(request, t$.value)).preview).toBe(request.prompt);
});
