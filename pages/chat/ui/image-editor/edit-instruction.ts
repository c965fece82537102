/*
 * Builds the text that goes to the assistant along with a picture to edit. Six fixed lines come
 * first, then lines on outpainting and on the region that may change, and the user's instruction
 * comes last. Shares of the picture are written as percentages by one helper, which the editor's
 * controls also use through `boundsInPercent`.
 */
import type { PageTranslate } from "#/texts/page-texts";
import { editTools, type ImageEditTool } from "./edit-tools";
import type { Bounds } from "./mask-strokes";
import { marginsOf, type OutpaintChoice, outpaintedSize, type OutpaintLayout } from "./outpaint-frame";
import type { Size } from "./size";

/**
 * Only tool and prompt are required. A missing optional field leaves its lines out or, for the
 * region, selects the text for the whole image.
 */
export interface EditRequest {
  readonly tool: ImageEditTool;
  /** What the user has written. */
  readonly prompt: string;
  /** What the brush has marked. */
  readonly bounds?: Bounds | undefined;
  /** A second picture goes along that shows the marks. */
  readonly isAnnotated?: boolean;
  /**
   * The layout has to be the one laid out for this choice, since the ratio is told from the one
   * and the margins from the other.
   */
  readonly outpaint?: { readonly choice: OutpaintChoice; readonly layout: OutpaintLayout } | undefined;
  /** The picture's own size, as it is turned. */
  readonly natural?: Size | undefined;
}

const action = {
  toolName: "connector_execute_action",
  actionId: "merix-api.openai_image_edit_async_submit",
};

/** Tells the assistant what to do with the picture that goes along, and by which tool. */
export function buildImageEditPrompt(request: EditRequest, t: PageTranslate): string {
  // The translated name serves twice: in the mode line and in the default instruction.
  const tool = t(editTools[request.tool].label);
  return [
    t("imageEditor.prompt.modeLine", { tool }),
    t("imageEditor.prompt.connectorActionLine", action),
    t("imageEditor.prompt.connectorSchemaLine"),
    t("imageEditor.prompt.connectorInputLine"),
    t("imageEditor.prompt.connectorImageInputLine"),
    t("imageEditor.prompt.connectorResultLine"),
    ...outpaintLines(request, t),
    ...regionLines(request, t),
    t.whole("imageEditor.prompt.userLine", { prompt: instructionOf(request, tool, t) }),
  ].join("\n");
}

/**
 * The written prompt counts only for tools that need one. Erasing with "At night" still gives
 * "Process the image with the current mode (Erase)."
 */
function instructionOf({ tool, prompt }: EditRequest, label: string, t: PageTranslate): string {
  if (editTools[tool].needsPrompt) return prompt;
  if (tool === "enhance") return t("imageEditor.enhance.prefillText");
  return t("imageEditor.prompt.defaultInstruction", { tool: label });
}

function outpaintLines({ outpaint, natural }: EditRequest, t: PageTranslate): readonly string[] {
  if (!outpaint) return [];
  const { choice, layout } = outpaint;
  const lines: string[] = [];
  // Without the picture's own size no target can be worked out in pixels, so that line is left
  // out.
  if (natural) {
    const { width, height } = outpaintedSize(layout, natural);
    lines.push(t("imageEditor.prompt.connectorOutpaintSizeLine", { size: `${width}*${height}` }));
  }
  // A dragged frame needn't follow any ratio, so none is named for it.
  if (!choice.frame) {
    const { ratio } = choice;
    const label = ratio === "origin" ? t("imageEditor.outpaint.ratios.origin") : ratio;
    lines.push(t("imageEditor.outpaint.promptRatio", { ratio: label }));
  }
  const { left, top, right, bottom } = marginsOf(layout);
  // Margins of half a unit or less count as rounding, so a frame as large as the picture reports
  // no expansion.
  if (Math.max(left, top, right, bottom) > 0.5) {
    const { width, height } = layout.picture;
    // Each margin is measured against the picture's own side, not the frame's: 133.3 beside a
    // picture 800 wide is 16.7%.
    const shares = { left: left / width, right: right / width, top: top / height, bottom: bottom / height };
    lines.push(t("imageEditor.outpaint.promptPlacement", percentages(shares)));
  }
  return lines;
}

function regionLines({ bounds, isAnnotated }: EditRequest, t: PageTranslate): readonly string[] {
  // Comes before the bounds: when a second picture shows the marks, the text points to it and
  // gives no numbers, even if bounds are there.
  if (isAnnotated) {
    return [t("imageEditor.prompt.annotatedAttachmentLine"), t("imageEditor.region.promptByHighlight")];
  }
  if (!bounds) return [t("imageEditor.region.promptNone")];
  return [t("imageEditor.region.promptSelected", boundsInPercent(bounds))];
}

export function boundsInPercent({ x: left, y: top, width, height }: Bounds) {
  return percentages({ left, top, width, height });
}

/**
 * Multiplies by 100 and keeps one decimal, so 0.25 becomes "25.0". The cast restores the key
 * names, which `Object.fromEntries` loses.
 */
function percentages<Name extends string>(shares: Readonly<Record<Name, number>>): Record<Name, string> {
  const entries = Object.entries<number>(shares).map(([name, share]) => [name, (share * 100).toFixed(1)]);
  return Object.fromEntries(entries) as Record<Name, string>;
}
