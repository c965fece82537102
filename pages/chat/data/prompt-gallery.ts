import { CachedLoader } from "#/base/cached-loader";
import { offeredText } from "#/base/foreign-text/offered-text";
import { isRecord } from "#/base/is-record";
import { entriesReader, fieldsOf, listOf, numberOf, recordOf, recordReader } from "#/base/read-fields";
import { fileNameAt } from "#/base/url-path";
import { isWebAddress } from "#/base/web-address";
import type { Language } from "#/contracts/chat-data/fields";
import { deployment } from "#/pages/client/deployment";
import { fetchJson } from "#/pages/client/request";

/** A picture with the prompt that made it. */
export interface GalleryItem {
  readonly id: string;
  readonly title: string;
  readonly prompt: string;
  readonly thumbUrl: string | undefined;
  readonly imageUrls: readonly string[];
  readonly model: string | undefined;
  readonly views: number | undefined;
}

/** How many items the gallery shows. */
const galleryItemLimit = 40;
/** More than anybody would attach to one message. */
const mostImages = 50;
const freshMs = 15 * 60_000;

/** The entries of the prompt feed, for everybody the same, so nobody's name goes with the request. */
export const promptFeed = new CachedLoader<"latest", readonly unknown[]>(fetchPromptFeed, {
  freshMs: () => freshMs,
});

const readFeed = recordReader({ items: entriesReader(recordOf) });

async function fetchPromptFeed(): Promise<readonly unknown[]> {
  const url = `${deployment().promptFeedURL}/_data/latest-prompts.json`;
  return (await fetchJson(url, readFeed, { send: fetch, credentials: "omit" })).items;
}

/** What the gallery shows of the feed in a language. */
export function galleryItems(entries: readonly unknown[], language: Language): readonly GalleryItem[] {
  return entries.flatMap((entry) => readGalleryItem(entry, language) ?? []).slice(0, galleryItemLimit);
}

/** An entry without a name, a title or a prompt in the language is none. */
function readGalleryItem(entry: unknown, language: Language): GalleryItem | undefined {
  const fields = fieldsOf(entry);
  const titles = fieldsOf(fields["titleVariants"]);
  const prompts = fieldsOf(fields["promptVariants"]);
  const images = listOf(fields["images"]).filter(isRecord);
  const isChinese = language === "zh-CN";

  const title = firstText(
    ...(isChinese ? [titles["zh"], titles["original"]] : [titles["en"]]),
    fields["title"],
  );
  const prompt = firstText(prompts[isChinese ? "zh" : "en"], fields["prompt"]);
  const id = firstText(fields["id"], fields["slug"], title);
  if (!id || !title || !prompt) return undefined;

  const image = firstText(images[0]?.["full"], fields["image"]);
  const urls = [...images.map(({ full }) => firstText(full)), image].filter((url) => url !== undefined);
  return {
    id,
    title,
    prompt,
    thumbUrl: firstText(fields["thumb"], images[0]?.["thumb"], image),
    imageUrls: [...new Set(urls)].slice(0, mostImages),
    model: firstText(fields["model"]),
    views: numberOf(fieldsOf(fields["metrics"])["views"]),
  };
}

/** The first text that says something. */
function firstText(...values: readonly unknown[]): string | undefined {
  return values.find((value): value is string => typeof value === "string" && value.trim() !== "");
}

/** What the sender is filled with. A path in place of an address would attach one of the user's own files. */
export function promptExampleToSuggestion({
  id,
  prompt,
  imageUrls,
}: Pick<GalleryItem, "id" | "prompt" | "imageUrls">) {
  const attachments = imageUrls.filter(isWebAddress).map((url) => ({ url, name: fileNameAt(url) ?? "file" }));
  return {
    key: id,
    text: offeredText(prompt),
    attachments: attachments.length > 0 ? attachments : undefined,
  };
}
