import { createContext, use } from "react";
import { lazyModule } from "#/pages/kit/lazy-module";

const useEmojis = lazyModule(() => import("./emojis"));

const shortCode = /(?<!\w):([\w+-]+):(?!\w)/g;

export const hasShortCode = (text: string) => text.search(shortCode) >= 0;

/** Tells whether short codes stand for emojis. In a chat they are shown as they were written. */
export const ShortCodesContext = createContext(false);

/** Text with short codes, such as ":rocket:". */
export function CodedText({ text }: { readonly text: string }) {
  const isMeant = use(ShortCodesContext);
  const emojis = useEmojis(isMeant)?.emojis;
  if (!isMeant || !emojis) return text;
  return text.replaceAll(shortCode, (code, name: string) => emojis.get(name) ?? code);
}
