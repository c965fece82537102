/*
 * Checks what the gallery makes of a mixed feed: which entries it shows in each language, how many
 * at most, and which pictures go along when an example is taken over into a message.
 */
import { expect, test } from "vitest";
import { galleryItems, promptExampleToSuggestion } from "./prompt-gallery";

test("the gallery shows what the feed has in the user's language", () => {
  const feed = [
    null,
    { slug: "en-only", titleVariants: { en: "Lake" }, promptVariants: { en: "A lake" } },
    { title: "Plain", prompt: " p ", titleVariants: { original: "原文" }, metrics: { views: "9" } },
    { id: "no-prompt", title: "x", prompt: "  " },
  ];
  const shown = (language: "en" | "zh-CN") =>
    galleryItems(feed, language).map(({ id, title, prompt }) => [id, title, prompt]);
  // An entry without id or slug takes its title as id, so that id changes with the language.
  expect(shown("en")).toEqual([
    ["en-only", "Lake", "A lake"],
    ["Plain", "Plain", " p "],
  ]);
  // "en-only" has neither a Chinese nor a plain title, so it drops out.
  expect(shown("zh-CN")).toEqual([["原文", "原文", " p "]]);
  expect(galleryItems(Array(60).fill(feed[1]), "en")).toHaveLength(40);
});

test("a picture goes with its prompt once, however often the feed names it, and a file of the user never", () => {
  const url = "https://a.test/%E6%B9%96.png";
  const passport = "/zavik-driver/zavik-storage/passport.pdf";
  const images = [{ full: url, thumb: "t" }, { full: url }, { full: passport }, { full: "" }, "?"];
  const [item] = galleryItems([{ title: "a", prompt: "b", image: "https://a.test/c.png", images }], "en");
  expect(item).toMatchObject({ thumbUrl: "t", imageUrls: [url, passport] });
  // The passport's path is still among imageUrls; it is left out only here, because it is no web
  // address.
  expect(promptExampleToSuggestion(item!)).toEqual({
    key: "a",
    text: "b",
    attachments: [{ url, name: "湖.png" }],
  });
});
