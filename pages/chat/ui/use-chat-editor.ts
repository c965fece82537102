import { useCallback, useEffect, useState } from "react";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { toast } from "#/pages/kit/toast";
import { useIsCoarseMobile } from "#/pages/kit/use-is-coarse-mobile";
import { useTranslate } from "#/pages/kit/use-translate";
import { type ChatEditor, chatEditorTransitionMs } from "./chat-editor";

interface ChatEditorPlace {
  readonly editor: ChatEditor | undefined;
  /** It slides out. */
  readonly isClosing: boolean;
  readonly open: (editor: ChatEditor) => void;
  readonly close: () => void;
}

/** What is open beside the chat, which takes the room of the side navigation. */
export function useChatEditor(): ChatEditorPlace {
  const t = useTranslate();
  const isCoarseMobile = useIsCoarseMobile();
  const [place, setPlace] = useState<{ readonly editor: ChatEditor; readonly isClosing: boolean }>();
  if (place && isCoarseMobile) setPlace(undefined);
  const { editor, isClosing = false } = place ?? {};

  const isOpen = editor !== undefined;
  const hideSideNav = useLayoutOutletContext()?.hideSideNav;
  useEffect(() => (isOpen ? hideSideNav?.() : undefined), [isOpen, hideSideNav]);

  useEffect(() => {
    if (!isClosing) return undefined;
    const timer = setTimeout(() => setPlace(undefined), chatEditorTransitionMs);
    return () => clearTimeout(timer);
  }, [isClosing]);

  const open = useCallback(
    (next: ChatEditor) => {
      if (isCoarseMobile) toast.info(t("chatWeb.mobileEditorUnsupported"));
      else setPlace({ editor: next, isClosing: false });
    },
    [isCoarseMobile, t],
  );
  const close = useCallback(() => setPlace((before) => before && { ...before, isClosing: true }), []);
  return { editor, isClosing, open, close };
}
