import type { ImageBatchItem } from "../../data/conversations/messages/image-batch";
import { isKnownConnectorImageFailure } from "../../data/conversations/messages/image-failure";
import { isPendingTask } from "../../data/conversations/messages/image-task";

interface BatchDisplay {
  /** Those that have images, and those that are still on their way to some. */
  readonly items: readonly ImageBatchItem[];
  /** Why there are no images. */
  readonly errorText?: string;
}

/** What to show of several tasks: an error only where none of them has brought an image. */
export function selectBatchDisplayItems(
  items: readonly ImageBatchItem[],
  errorText: string | undefined,
): BatchDisplay {
  const isFinished = ({ result }: ImageBatchItem) => result.imagePreviews.length > 0;
  const shown = items.filter((item) => isFinished(item) || isPendingTask(item.result.status));
  if (shown.some(isFinished) || (shown.length > 0 && !errorText)) return { items: shown };
  return { items: [], errorText: errorText || failureOf(items) };
}

/** The first failure that tells people something, or else the first. */
function failureOf(items: readonly ImageBatchItem[]): string {
  const failures = items
    .filter(({ result }) => result.status === "failed")
    .map(({ errorText, result }) => errorText || result.resultErrorText || "");
  return failures.find((text) => text && !isKnownConnectorImageFailure(text)) ?? failures[0] ?? "";
}
