import type { LivePart } from "../../data/conversations/messages/chat-message";
import { hasWordsInLine } from "../../data/conversations/messages/words-in-line";
import { factsOf } from "../tool-calls/tool-call-facts";
import { deliversImage, type LaterImages } from "./later-images";

// An image often takes several tries: an attempt fails, the model apologises, tries another way and delivers. Once there
// is an outcome, it alone is shown.

const longestExcuse = 500;

/** Finds out which parts of a reply, or of a group in it, are attempts that something later has made good. */
export function findSupersededParts(
  parts: readonly LivePart[],
  laterImages?: LaterImages,
): (index: number) => boolean {
  const facts = parts.map((part) => (part.kind === "tool-call" ? factsOf(part) : undefined));
  const isTrouble = facts.map(
    (call) => !!call && (call.hasFailed || call.imageState === "failed" || call.imageState === "pending"),
  );
  // So it is with nearly every reply.
  if (!laterImages && !isTrouble.includes(true)) return () => false;

  const lastDelivery = parts.findLastIndex(
    ({ kind }, index) => kind === "attachment" || kind === "preview" || facts[index]?.isDelivery,
  );
  const lastImage = parts.findLastIndex(
    (part, index) => deliversImage(part) || (facts[index]?.isDelivery && facts[index].imageState),
  );
  let lastPromise: number | undefined;
  const isPromisedAfter = (index: number) => {
    lastPromise ??= parts.findLastIndex((part) => part.kind === "text" && promisesImage(part.text$.peek()));
    return index < lastPromise;
  };
  const isRecovered = (index: number) => {
    if (!isTrouble[index]) return false;
    const { hasFailed, imageState } = facts[index]!;
    if (index < lastDelivery) return true;
    return hasFailed && !!imageState && imageState !== "failed" && isPromisedAfter(index);
  };
  const firstRecovered = parts.findIndex((_, index) => isRecovered(index));
  const firstFailedImage = facts.findIndex((call) => call?.imageState === "failed");
  const isAfter = (first: number, index: number) => first >= 0 && first < index;

  const isSupersededText = (text: string, index: number) => {
    const isAfterFailure = isAfter(firstFailedImage, index);
    const isAfterRecovery = isAfter(firstRecovered, index);
    // Most texts needn't be read, and a long one says more than that.
    if (!laterImages && !isAfterFailure && !isAfterRecovery) return false;
    if (text.length > longestExcuse) return false;
    const isPromise = promisesImage(text);
    if (isPromise && (laterImages || isAfterFailure)) return true;
    const isApology = apologisesForImage(text);
    if (isApology && laterImages) return true;
    if (!isAfterRecovery) return false;
    return ((isPromise || isApology) && index < lastImage) || (isApology && isPromisedAfter(index));
  };

  return (index) => {
    const part = parts[index]!;
    if (part.kind === "text") return isSupersededText(part.text$.peek(), index);
    const { hasFailed, imageState } = facts[index] ?? {};
    if (laterImages && imageState && (hasFailed || imageState === "failed")) return true;
    return (laterImages === "delivered" && imageState === "pending") || isRecovered(index);
  };
}

const failureWords =
  /未连接|未完成|暂不可用|失败|错误|报错|尝试|备用|无法|不可访问|not connected|incomplete|unavailable|failed|error|try again|fallback|unable|cannot access|cannot be accessed|inaccessible|retry/i;
const connectorWords =
  /skill[_\s-]?invoke|connector|OpenAI|连接能力|调用.+技能|connect(?:ion)?|call(?:ing)?\s+(?:skill|connector)|invoke skill/i;
const imageAccessWords =
  /图片\s*URL|图片链接|外部服务访问|公开可访问|文件\s*ID|重新提交|换一种方式|调整后重试|生成服务|image\s*URL|image\s*link|external service access|publicly accessible|file\s*ID|resubmit|try another way|adjust and retry|generation service/i;

function apologisesForImage(text: string): boolean {
  return failureWords.test(text) && (connectorWords.test(text) || imageAccessWords.test(text));
}

/** Words that follow each other in one line, whatever stands between them. */
const promises: readonly (readonly RegExp[])[] = [
  [/图片/, /正在|仍在|还在/, /生成|处理中/],
  [/结果将在完成后自动显示/],
  [/image/i, /generating|processing/i],
  [/result/i, /will|should/i, /appear|show|display/i, /complete/i],
];

/** Says that an image is still being made. */
function promisesImage(text: string): boolean {
  return hasWordsInLine(text, promises);
}
