/*
 * Checks how paths are sorted into sections, which addresses a sign-in may return to, and where
 * the way back to the chat leads. The tables lean on near misses, such as `/chatter`, which begins
 * like the chat but lacks the slash after it.
 */
import { expect, test } from "vitest";
import { isChatPath, isChatRoutePath, resolveBackToChatPath, routeSection, sameOriginUrl } from "./routes";

test.each([
  { path: "/chat", section: "/chat", chat: true, conversation: false },
  { path: "/chat/c1", section: "/chat", chat: true, conversation: true },
  { path: "/chat/gallery", section: "/chat", chat: true, conversation: false },
  { path: "/chat/skills", section: "/chat/skills", chat: false, conversation: false },
  { path: "/skills", section: "/chat/skills", chat: false, conversation: false },
  { path: "/chat/area/news", section: "/chat/area", chat: false, conversation: false },
  { path: "/chatter", section: "/chatter", chat: false, conversation: false },
  { path: "/workflows/p1", section: "/workflows", chat: false, conversation: false },
])("$path belongs to $section", ({ path, section, chat, conversation }) => {
  // Only `isChatPath` takes a whole address, so it alone gets a query and a hash, with a slash in
  // them that mustn't count.
  expect([routeSection(path), isChatPath(`${path}?a=/b#c`), isChatRoutePath(path)]).toEqual([
    section,
    chat,
    conversation,
  ]);
});

// The same host under `https:` is refused, because protocol and host must both match.
test.each([
  ["/billing?a=1", "app://zavik-ai/billing?a=1"],
  ["app://zavik-ai/billing", "app://zavik-ai/billing"],
  ["//elsewhere.test/billing", undefined],
  ["https://zavik-ai/billing", undefined],
  ["javascript:alert(1)", undefined],
  ["https://", undefined],
  ["", undefined],
])("a sign-in may come back to %j: %j", (target, url) => {
  expect(sameOriginUrl(target, "app://zavik-ai/chat")).toBe(url);
});

// The slash in "a/b" is encoded, or it would start another segment.
test.each([
  [{ stateBackToChatPath: "/chat/c1?a=1", currentConversationId: "c2" }, "/chat/c1?a=1"],
  [{ stateBackToChatPath: "/billing", currentConversationId: "a/b" }, "/chat/a%2Fb"],
  [{}, "/chat"],
])("from %j the way back leads to %s", (from, path) => {
  expect(resolveBackToChatPath(from)).toBe(path);
});
