import { createContext, use } from "react";
import { lazyModule } from "#/pages/kit/lazy-module";

const useEmojis = lazyModule(() => import("./emojis"));

const shortCode = /(?<!\w):([\w+-]+):(?!\w)/g;

export const hasShortCode = (text: string) => text.search(shortCode) >= 0;

/** Tells that somebody has written the text about their work. In a chat, short codes are shown as they were written. */
export const AuthoredContext = createContext(false);

/** Text with short codes, such as ":rocket:". */
export function CodedText({ text }: { readonly text: string }) {
  const isMeant = use(AuthoredContext);
  const emojis = useEmojis(isMeant)?.emojis;
  if (!isMeant || !emojis) return text;
  return text.replaceAll(shortCode, (code, name: string) => emojis.get(name) ?? code);
}
