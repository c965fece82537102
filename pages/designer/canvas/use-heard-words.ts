import type { AriaLabelConfig } from "@xyflow/react";
import { useMemo } from "react";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";

/** What the canvas kit says to people who hear the page: by itself it speaks English. */
export function useHeardWords(): Partial<AriaLabelConfig> {
  const words = useDesignerTexts();
  return useMemo(
    () => ({
      "node.a11yDescription.default": words("canvas.node"),
      "node.a11yDescription.ariaLiveMessage": ({ x, y }) => words("canvas.nodeMoved", { x, y }),
      "edge.a11yDescription.default": words("canvas.link"),
      "minimap.ariaLabel": words("miniMap"),
    }),
    [words],
  );
}
