import type { PageTextKey } from "#/texts/page-texts";

/** The ways to have a picture changed. */
export type ImageEditTool = "smart" | "inpaint" | "erase" | "outpaint" | "enhance";

interface EditTool {
  readonly icon: string;
  readonly label: PageTextKey;
  /** What the button says that sends the request. */
  readonly submit: PageTextKey;
  readonly needsPrompt?: true;
  /** The user marks with a brush what may change. */
  readonly needsMask?: true;
}

export const editTools: Readonly<Record<ImageEditTool, EditTool>> = {
  smart: {
    icon: "i-hugeicons:magic-wand-01",
    label: "imageEditor.tools.smart",
    submit: "imageEditor.actions.submit",
    needsPrompt: true,
  },
  inpaint: {
    icon: "i-hugeicons:paint-brush-01",
    label: "imageEditor.tools.inpaint",
    submit: "imageEditor.actions.submit",
    needsPrompt: true,
    needsMask: true,
  },
  erase: {
    icon: "i-hugeicons:eraser-01",
    label: "imageEditor.tools.erase",
    submit: "imageEditor.actions.eraseSubmit",
    needsMask: true,
  },
  outpaint: {
    icon: "i-hugeicons:arrow-expand-01",
    label: "imageEditor.tools.outpaint",
    submit: "imageEditor.actions.outpaintSubmit",
  },
  enhance: {
    icon: "i-hugeicons:sparkles",
    label: "imageEditor.tools.enhance",
    submit: "imageEditor.actions.enhanceSubmit",
  },
};

/** The tools to choose from. Without any, pictures are edited by words alone. */
export const offeredTools: readonly ImageEditTool[] = [];
