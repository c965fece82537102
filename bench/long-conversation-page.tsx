/*
 * Shows a long conversation in a browser page, either in the program's chat panel over a real chat
 * store or in a bare virtual list with a text field, and measures how both behave. Opening builds
 * the chosen kind from a generated talk, times its first appearance and keeps it in a variable of
 * the module. Growing then feeds pieces of text to the last answer of that conversation and notes
 * how long each piece and each key pressed meanwhile takes to reach the screen. It therefore needs
 * an opening before it.
 */
import { memo, type ReactNode, useEffect, useState } from "react";
import { createRoot } from "react-dom/client";
import ReactMarkdown from "react-markdown";
import { createMemoryRouter, RouterProvider } from "react-router";
import { Virtuoso } from "react-virtuoso";
import remarkGfm from "remark-gfm";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { ChatStore } from "#/pages/chat/data/chat-store";
import { toLiveMessage } from "#/pages/chat/data/conversations/messages/chat-message";
import type { ConversationEvent } from "#/pages/chat/data/transport/chat-backend";
import { createLoggedOutChatBackend } from "#/pages/chat/data/transport/logged-out-backend";
import { MessageContext } from "#/pages/chat/render/message-context";
import { ChatPanel } from "#/pages/chat/ui/chat-panel";
import { createMessageContext } from "#/pages/chat/ui/message-context";
import type { CallProcedure } from "#/pages/client/call-procedure";
import type { ChatPart } from "#/pages/client/records/part";
import { ThemeService } from "#/pages/client/theme-service";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { createPageI18n } from "#/texts/page-texts";
import { sampleAnswer } from "./sample-answer";

// A long conversation as the program shows it, and a bare one: a virtual list with plain markdown, and a field below.

interface Conversation {
  readonly view: ReactNode;
  /** Adds text to the last answer. */
  readonly grow: (text: string) => void;
}

interface Said {
  readonly text: string;
  /** The address of a picture that was made for it. */
  readonly picture?: string;
}

/** What has been said: a question and its answer, in turn. */
const talks = {
  "5,000 messages": () =>
    Array.from({ length: 5000 }, (_, index): Said => {
      // Every index has its own seed. Questions, at even indexes, keep only the 90 characters from
      // 20 to 110, while answers keep the whole text.
      const text = sampleAnswer(700, index + 1);
      return { text: index % 2 === 0 ? text.slice(20, 110) : text };
    }),
  "200 pictures": () =>
    Array.from({ length: 400 }, (_, index): Said => {
      const text = sampleAnswer(200, index + 1).slice(20);
      return index % 2 === 0 ? { text } : { text, picture: paintPicture(index) };
    }),
};

/**
 * Paints a picture that differs with the seed, which shifts both the hue and the centre of the
 * rings. The result is a data address, so showing it needs no network, but the browser still has
 * to decode a JPEG of 1024 by 768.
 */
function paintPicture(seed: number): string {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width: 1024, height: 768 });
  const context = canvas.getContext("2d")!;
  // From the largest ring to the smallest, as each one covers the middle of the one before. Ring
  // 10 has a radius of 1,200 and a lightness of 80%, ring 1 has 120 and 35%.
  for (let ring = 10; ring > 0; ring--) {
    context.fillStyle = `hsl(${seed + ring * 20} 60% ${ring * 5 + 30}%)`;
    context.beginPath();
    // An angle of 7 is more than a full turn of about 6.28, so the circle closes.
    context.arc(300 + seed, 384, ring * 120, 0, 7);
    context.fill();
  }
  return canvas.toDataURL("image/jpeg");
}

function partsOf({ text, picture }: Said): ChatPart[] {
  // The id is the one that grow names as partId; its deltas go to this part.
  const said = { kind: "text" as const, id: "text", text };
  if (!picture) return [said];
  // The picture comes as the output of a finished tool call, placed before the text.
  const call: ChatPart = {
    kind: "tool-call",
    id: "picture",
    toolName: "connector_execute_action",
    status: "complete",
    input: { actionId: "merix-api.openai_image_async_submit" },
    output: { images: [{ url: picture, width: 1024, height: 768 }] },
  };
  return [call, said];
}

async function ours(talk: readonly Said[]): Promise<Conversation> {
  const theme = new ThemeService({ prefersColorScheme$: cell("light") });
  showTheme(theme);
  const i18n = await createPageI18n("en");
  // Does nothing until the store subscribes. Then it holds the store's listener, through which
  // grow can send events as a backend would.
  let tell: (event: ConversationEvent) => void = noop;
  const chatStore = new ChatStore({
    user: { uid: "ann", username: "ann", nickname: "Ann", email: "", url: "" },
    backend: {
      ...createLoggedOutChatBackend(),
      onConversationEvent: (listener) => {
        tell = listener;
        return noop;
      },
    },
    callProcedure: (async () => []) as unknown as CallProcedure,
    lang$: i18n.lang$,
    mountPoints$: cell([]),
  });
  await chatStore.dataLoaded;
  const { id: conversationId } = chatStore.conversationStore.createConversation();
  chatStore.conversationStore.getConversation(conversationId)!.messages.replace(
    talk.map((said, index) => {
      // Questions and answers alternate, and an answer names the index before it as its question.
      // Every answer but the last ends with a complete part. The last, 4999 of 5,000 messages,
      // stays open so that it can go on.
      const parts = partsOf(said);
      return index % 2 === 0
        ? toLiveMessage({ id: `${index}`, role: "user", metadata: { turnId: index }, parts })
        : toLiveMessage({
            id: `${index}`,
            role: "assistant",
            userMessageId: `${index - 1}`,
            parts: index < talk.length - 1 ? [...parts, { kind: "complete", reason: "normal" }] : parts,
          });
    }),
  );
  const router = createMemoryRouter([
    {
      path: "*",
      element: (
        <MessageContext value={createMessageContext(chatStore, { viewUsage: noop, viewPackage: noop })}>
          <ChatPanel chatStore={chatStore} />
        </MessageContext>
      ),
    },
  ]);
  // Addresses the last message by its index, which is also its id. The talk has to end with an
  // answer, as both talks do by their even length.
  const grow = (delta: string) =>
    tell({
      kind: "delta",
      conversationId,
      data: { messageId: `${talk.length - 1}`, partId: "text", kind: "text", delta },
    });
  // The answer goes on.
  grow(" ");
  // Gives the first delta a frame to be taken in before the view is handed out.
  await nextFrame();
  return {
    view: (
      <ThemeProvider theme={theme} i18n={i18n}>
        <div style={{ display: "flex", height: "100vh" }}>
          <RouterProvider router={router} />
        </div>
      </ThemeProvider>
    ),
    grow,
  };
}

function PlainPicture({ src }: { readonly src?: string | Blob | undefined }) {
  return <img src={src as string} width={320} height={240} />;
}

/**
 * Kept outside the component, so each rendering gets the same array.
 */
const plugins = [remarkGfm];
/**
 * A row whose text hasn't changed isn't parsed again when the list renders. Without memo, each
 * piece would also pay for the other messages on the screen.
 */
const Markdown = memo(function Markdown({ text }: { readonly text: string }) {
  return (
    <ReactMarkdown remarkPlugins={plugins} components={{ img: PlainPicture }} urlTransform={(url) => url}>
      {text}
    </ReactMarkdown>
  );
});

async function baseline(talk: readonly Said[]): Promise<Conversation> {
  const texts = talk.map(({ text, picture }) => (picture ? `![](${picture})\n\n${text}` : text));
  // The component replaces grow once it is mounted; until then pieces are dropped. Callers must
  // call it on this object each time, since a function taken out early would stay the empty one.
  const conversation = { view: <BareConversation />, grow: noop as Conversation["grow"] };
  function BareConversation() {
    const [shown, setShown] = useState(texts);
    const [draft, setDraft] = useState("");
    // The setter gets a copy of the array with only the last text changed, so the other rows keep
    // their strings and their memoized markdown. Working from the former state keeps pieces that
    // arrive before the next rendering.
    useEffect(() => {
      conversation.grow = (delta) => setShown((former) => former.with(-1, former.at(-1)! + delta));
    }, []);
    return (
      <>
        <Virtuoso
          style={{ height: 660 }}
          data={shown}
          initialTopMostItemIndex={shown.length - 1}
          followOutput
          itemContent={(_, text) => <Markdown text={text} />}
        />
        <textarea value={draft} onChange={(event) => setDraft(event.currentTarget.value)} />
      </>
    );
  }
  return conversation;
}

const kinds = { ours, baseline };

/**
 * Set by open and used by grow, so growth goes to the conversation that was opened last.
 */
let shown: Conversation;

/** Shows the conversation, whose messages are in memory. Answers how long that took, in milliseconds. */
export async function open(
  kind: keyof typeof kinds,
  talk: keyof typeof talks,
): Promise<{ ms: number; elements: number }> {
  // Building the talk, painting its pictures and filling the store all end here, before the clock
  // starts.
  shown = await kinds[kind](talks[talk]());
  const root = document.getElementById("root")!;
  await nextFrame();
  const start = performance.now();
  createRoot(root).render(shown.view);
  // Counts the conversation as shown once 200 characters of text are in the root. An empty frame
  // of the panel, or a list that has not yet placed its rows, doesn't pass.
  do await nextFrame();
  while (root.innerText.length < 200);
  const ms = performance.now() - start;
  // Rows and controls that come a little later are to be in the count of elements, but not in the
  // time.
  await new Promise((resolve) => setTimeout(resolve, 500));
  return { ms, elements: document.querySelectorAll("*").length };
}

/** What a user waits for while the answer grows, in milliseconds. */
interface Waits {
  /** From each piece of text until it is on the screen. */
  readonly pieces: number[];
  /** From each key until what it has written is there. */
  readonly keys: number[];
}

/** Lets the last answer grow by 100 pieces, a frame each. */
export async function grow(): Promise<Waits> {
  const waits: Waits = { pieces: [], keys: [] };
  // The event's time stamp is on the same clock as performance.now and tells when the key was
  // pressed. If the page was busy then, the wait in the queue counts too.
  const timeKey = async ({ timeStamp }: KeyboardEvent) => {
    await nextFrame();
    waits.keys.push(performance.now() - timeStamp);
  };
  const noteKey = (event: KeyboardEvent) => void timeKey(event);
  // Listens in the capture phase at the window, so a handler further in can't stop the event
  // before it is noted.
  addEventListener("keydown", noteKey, true);
  const answer = sampleAnswer(5000, 7);
  // Piece by piece: 5,000 characters in steps of 50 make 100 rounds. Keys aren't made here; those
  // that arrive are handled while the loop waits for its frames.
  for (let length = 0; length < answer.length; length += 50) {
    const start = performance.now();
    shown.grow(answer.slice(length, length + 50));
    await nextFrame();
    waits.pieces.push(performance.now() - start);
  }
  removeEventListener("keydown", noteKey, true);
  return waits;
}

/** Ends when the next frame has been drawn. */
async function nextFrame(): Promise<void> {
  // The callback of a frame runs before that frame is painted, so the timeout after it is what
  // lets the painting happen first.
  await new Promise(requestAnimationFrame);
  await new Promise((resolve) => setTimeout(resolve));
}
