/*
 * Shows the image editor over a picture that is drawn on the spot, with a conversation made of a
 * few functions in place of a chat. What the editor sends ends up in `sent`, and a test can pass
 * the address of a picture from there to `colourAt` to look at its pixels.
 */
import { createRoot } from "react-dom/client";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { ImageEditor } from "#/pages/chat/ui/image-editor/image-editor";
import type { AttachmentRef } from "#/pages/client/records/part";
import { ThemeService } from "#/pages/client/theme-service";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { createPageI18n } from "#/texts/page-texts";

interface Sent {
  readonly input: string;
  readonly attachments: readonly AttachmentRef[];
}

/** What the editor has sent. */
export const sent: Sent[] = [];

/** The editor alone, with all its tools and a white picture of 800 × 400 pixels. */
export async function open(): Promise<void> {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width: 800, height: 400 });
  const context = canvas.getContext("2d")!;
  context.fillStyle = "white";
  context.fillRect(0, 0, 800, 400);
  const opened = { pictures: [{ url: canvas.toDataURL() }], index: 0 };
  const conversation = {
    draft$: cell(""),
    isRunning$: cell(false),
    // The uploaded picture stays in this page: its object URL can be fetched until it is revoked
    // or the page goes.
    upload: async (image: File) => URL.createObjectURL(image),
    send(input: string, attachments: readonly AttachmentRef[]) {
      sent.push({ input, attachments });
      // The length is read after the push, so the first message returns "1" and the second "2".
      return `${sent.length}`;
    },
    answerTo: () => cell([]),
  };
  const theme = new ThemeService({ prefersColorScheme$: cell("light") });
  showTheme(theme);
  createRoot(document.getElementById("root")!).render(
    <ThemeProvider theme={theme} i18n={await createPageI18n("en")}>
      <div style={{ height: "100vh" }}>
        <ImageEditor
          conversation={conversation}
          opened={opened}
          onClose={() => {}}
          tools={["smart", "inpaint", "erase", "outpaint", "enhance"]}
        />
      </div>
    </ThemeProvider>,
  );
}

/** The colour of a picture at a point, as red, green and blue. */
export async function colourAt(url: string, x: number, y: number): Promise<number[]> {
  // The bitmap has the picture's own size, so x and y count its own pixels, not those it takes up
  // on the page.
  const image = await createImageBitmap(await (await fetch(url)).blob());
  const context = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
  context.drawImage(image, 0, 0);
  // One pixel comes as four bytes, of which the last, its opacity, is dropped: white gives [255,
  // 255, 255]. A point outside the picture gives [0, 0, 0], just as black does.
  return [...context.getImageData(x, y, 1, 1).data.slice(0, 3)];
}
