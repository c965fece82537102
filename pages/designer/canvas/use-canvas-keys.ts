import { useReactFlow } from "@xyflow/react";
import { type RefObject, useEffect } from "react";
import type { MapChanges } from "#/base/map-changes";
import { deleteNodes } from "#/pages/designer/core/edits/delete-nodes";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { isKeyboardFree, isSomebodyWriting } from "#/pages/kit/keyboard-holder";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { copyToClipboard } from "./clipboard";
import { useDesigner } from "./designer-context";
import { usePaste } from "./use-paste";

const noKey = `.${designerClasses.noKey}`;
const isMac = /Mac/.test(navigator.platform);

/**
 * Keys that belong to the canvas while people are at work there, its buttons included, and neither write nor have chosen
 * text in it. They are for nodes that people see: not those of a block that stands there by itself.
 */
export function useCanvasKeys(canvas: RefObject<HTMLElement | null>, showsNodes: boolean): void {
  const designer = useDesigner();
  const t = useTranslate();
  const paste = usePaste();
  const { screenToFlowPosition } = useReactFlow();
  useEffect(() => {
    if (!showsNodes) return undefined;
    const element = canvas.current!;
    const root = element.closest(`.${designerClasses.root}`)!;
    const listening = new AbortController();
    const { signal } = listening;
    // Whoever leaves a field with Enter or Escape is still here, though nothing has the focus then.
    let isHere = root.contains(document.activeElement);
    const follow = ({ target }: Event) => {
      const place = target as Element;
      isHere = element.contains(place) || (root.contains(place) && !place.closest(noKey));
    };
    for (const sign of ["focusin", "pointerdown"]) addEventListener(sign, follow, { signal });
    const isOurs = () => {
      const text = getSelection();
      const hasText = text !== null && !text.isCollapsed && element.contains(text.anchorNode);
      return isHere && !isSomebodyWriting() && !hasText;
    };
    addEventListener(
      "keydown",
      (event) => {
        const { altKey, shiftKey, repeat } = event;
        const key = event.key.toLowerCase(); // capital letters come with Caps Lock
        if (key === "escape" && isOurs()) element.focus({ preventScroll: true });
        const hasCommand = isMac ? event.metaKey && !event.ctrlKey : event.ctrlKey && !event.metaKey;
        if (!hasCommand || altKey || repeat || !isOurs()) return;
        if (key === "c" && !shiftKey) {
          event.preventDefault();
          copyToClipboard(designer).then(
            (count) => {
              if (count > 0) toast.success(t("designer.copySuccess", { "@": count }), { key: "copied" });
            },
            () => toast.error(t("copyToClipboardFailed"), { key: "copied" }),
          );
        }
        if (key === "a" && !shiftKey) {
          event.preventDefault();
          designer.select([...designer.nodes.values(), ...designer.comments.values()]);
        }
        const canDelete = !document.activeElement!.closest(noKey);
        if (shiftKey && (key === "delete" || key === "backspace") && canDelete) {
          event.preventDefault();
          deleteNodes(designer, designer.selected$.peek());
        }
      },
      { signal },
    );
    addEventListener(
      "paste",
      ({ clipboardData }) => {
        if (!clipboardData || !isOurs()) return;
        const { x, y } = element.getBoundingClientRect();
        const texts = { html: clipboardData.getData("text/html"), text: clipboardData.getData("text") };
        paste(texts, screenToFlowPosition({ x: x + 100, y: y + 100 }));
      },
      { signal },
    );
    // What has been deleted took the focus with it, and people want to paste it elsewhere.
    const takeKeys = ({ went }: MapChanges<string>) => {
      if (went.length === 0) return;
      requestAnimationFrame(() => {
        if (isKeyboardFree()) element.focus();
      });
    };
    const stops = [designer.nodes, designer.comments].map((each) => each.subscribe(takeKeys));
    return () => {
      listening.abort();
      stops.forEach((stop) => stop());
    };
  }, [canvas, designer, paste, screenToFlowPosition, showsNodes, t]);
}
