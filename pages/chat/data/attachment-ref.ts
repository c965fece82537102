import { isRecord } from "#/base/is-record";
import { fileNameAt } from "#/base/url-path";
import type { AttachmentRef } from "#/pages/client/records/part";

/** Two references with the same one mean the same file; one without any means nothing. */
export function attachmentIdentity({ url, path }: AttachmentRef): string | undefined {
  return url || path;
}

/** The references in a list from outside. */
export function readAttachmentRefs(list: unknown): readonly AttachmentRef[] {
  return Array.isArray(list) ? list.filter(isAttachmentRef) : [];
}

function isAttachmentRef(value: unknown): value is AttachmentRef {
  if (!isRecord(value)) return false;
  const { url, path, name, type, size = 0 } = value;
  const areTexts = [url, path, name, type].every((text) => text === undefined || typeof text === "string");
  return areTexts && typeof size === "number" && Boolean(attachmentIdentity(value));
}

/**
 * Keeps one reference to each file, in the place of the first. One that is shown within the text counts more than one
 * beside it.
 */
export function dedupeAttachments(attachments: readonly AttachmentRef[]): readonly AttachmentRef[] {
  const kept = new Map<string, AttachmentRef>();
  for (const attachment of attachments) {
    const identity = attachmentIdentity(attachment);
    if (!identity) continue;
    const former = kept.get(identity);
    if (!former || (attachment.display === "inline" && !former.display)) kept.set(identity, attachment);
  }
  return [...kept.values()];
}

/** Where a page can read the file. There is no address for a path on somebody's machine. */
export function attachmentAddress(attachment: AttachmentRef): string | undefined {
  const address = attachmentIdentity(attachment)?.trim() ?? "";
  return /^(https?|blob|data|file):/i.test(address) ? address : undefined;
}

/** What to call a file. */
export function attachmentDisplayName(attachment: AttachmentRef): string {
  const identity = attachmentIdentity(attachment) ?? "";
  return attachment.name?.trim() || fileNameAt(identity) || identity || "attachment";
}
