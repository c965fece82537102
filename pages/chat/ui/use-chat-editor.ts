/*
 * Decides which editor stands beside the chat: a picture, kept in state, or else the workflow,
 * kept in the address. Closing has two steps: isClosing lets the editor slide out, and a timer
 * then removes what was open.
 */
import { useCallback, useEffect, useState } from "react";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { toast } from "#/pages/kit/toast";
import { useIsCoarseMobile } from "#/pages/kit/use-is-coarse-mobile";
import { useTranslate } from "#/pages/kit/use-translate";
import { type ChatEditor, chatEditorTransitionMs } from "./chat-editor";
import { useWorkflowAddress } from "./use-workflow-address";

interface ChatEditorPlace {
  readonly editor: ChatEditor | undefined;
  /** It slides out. */
  readonly isClosing: boolean;
  readonly open: (editor: ChatEditor) => void;
  readonly close: () => void;
  /** Names the project of the workflow that is open. */
  readonly nameProject: (projectId: string) => void;
}

/** What is open beside the chat, which takes the room of the side navigation. */
export function useChatEditor(): ChatEditorPlace {
  const t = useTranslate();
  const isCoarseMobile = useIsCoarseMobile();
  const { workflow, setWorkflow, leave } = useWorkflowAddress();
  const [image, setImage] = useState<ChatEditor>();
  const [isClosing, setClosing] = useState(false);
  // A picture covers the workflow without removing it. On a coarse mobile nothing is shown, even
  // if the address names a workflow.
  const editor = isCoarseMobile ? undefined : (image ?? workflow);

  const isOpen = editor !== undefined;
  const hideSideNav = useLayoutOutletContext()?.hideSideNav;
  // What hideSideNav returns becomes the effect's cleanup, run when the editor closes.
  useEffect(() => (isOpen ? hideSideNav?.() : undefined), [isOpen, hideSideNav]);

  useEffect(() => {
    if (!isClosing) return undefined;
    const timer = setTimeout(() => {
      // Only the upper one goes, so a workflow under a picture shows again.
      setClosing(false);
      if (image) setImage(undefined);
      else setWorkflow(undefined);
    }, chatEditorTransitionMs);
    // Opening something during the slide ends isClosing, and this keeps the old timer from
    // removing it.
    return () => clearTimeout(timer);
  }, [isClosing, image, setWorkflow]);

  const open = useCallback(
    (next: ChatEditor) => {
      if (isCoarseMobile) return toast.info(t("chatWeb.mobileEditorUnsupported"));
      setClosing(false);
      if (next.kind === "image") setImage(next);
      else setWorkflow(next.projectId ?? "");
    },
    [isCoarseMobile, setWorkflow, t],
  );
  // With a picture open, leave() isn't called at all. Otherwise a true answer from it means that
  // no slide begins here.
  const close = useCallback(() => {
    // Pictures are edited over a workflow, too, which stays.
    if (image || !leave()) setClosing(true);
  }, [image, leave]);
  return { editor, isClosing, open, close, nameProject: setWorkflow };
}
