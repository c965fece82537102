import type { PreviewPayload } from "#/pages/client/records/part";
import { CodeBlock } from "./code/code-block";
import { HtmlPreview } from "./html/html-preview";
import { sitePreview } from "./html/site-preview";
import { ChatMarkdown } from "./markdown/chat-markdown";
import { audioPreview, videoPreview } from "./media/media-preview";
import { picturePreview } from "./pictures/picture-preview";
import type { Preview, PreviewKind, PreviewPlace } from "./preview-kind";
import { previewText } from "./preview-text";
import { csvPreview } from "./table/csv-preview";
import { tablePreview } from "./table/table-preview";

/** Every kind of thing that answers, nodes and applications show, by the type of its payload. */
const kinds: ReadonlyMap<string, PreviewKind> = new Map(
  Object.entries<PreviewKind>({
    image: picturePreview,
    video: videoPreview,
    audio: audioPreview,
    markdown: ofText((text) => ({ view: <ChatMarkdown content={text} />, download: ["raw", text, "md"] })),
    html: ofText((html) => ({ view: <HtmlPreview html={html} />, download: ["raw", html, "html"] })),
    iframe: sitePreview,
    csv: csvPreview,
    table: tablePreview,
    json: codePreview("json"),
    text: codePreview(""),
  }),
);

/** What there is to see of a payload. Of an unknown kind, or with data of another shape than its kind has, nothing. */
export function previewOf(payload: PreviewPayload, place: PreviewPlace): Preview | undefined {
  const { type, data } = payload;
  const [, language] = /^text\/(.*)/.exec(type) ?? [];
  const kind = language === undefined ? kinds.get(type) : codePreview(language);
  const firstShown = shownSince.get(payload) ?? Date.now();
  shownSince.set(payload, firstShown);
  return kind?.(data, { ...place, firstShown });
}

const shownSince = new WeakMap<PreviewPayload, number>();

function ofText(show: (text: string) => Preview): PreviewKind {
  return (data) => (typeof data === "string" ? show(data) : undefined);
}

function codePreview(language: string): PreviewKind {
  return (data) => ({ view: <CodeBlock code={previewText(data, true)} language={language} /> });
}
