/** What a frame is given to draw. */
export interface DrawingOrder {
  readonly drawing: Blob;
}

/** What it answers: the drawing in pixels, and as large as it wants to be. Nothing where there is none. */
export interface DrawnPicture {
  readonly pixels: string;
  readonly width: number;
  readonly height: number;
}

/** Runs in the frame. Its text is sent there, so it may use nothing from outside itself. */
export function serveDrawings(): void {
  /** So that it stays sharp on sharp screens, and where it is shown larger. */
  const scale = 2;
  const shortestSide = 1024;
  /** Browsers draw nothing that is longer, and take long for more pixels. */
  const most = { side: 16_000, pixels: 4096 ** 2 };
  /** In letters. Each more makes the page stop when it shows the picture. Photographs take ten times as many as charts. */
  const longest = 1_500_000;

  addEventListener("message", ({ source, data }: MessageEvent<Partial<DrawingOrder>>) => {
    if (source !== top || data.drawing === undefined) return;
    const tell = (drawn: DrawnPicture | null) => parent.postMessage({ drawn }, "*");
    draw(data.drawing).then(tell, () => tell(null));
  });

  /** Browsers make a drawing that says no size of its own 300 pixels wide, where nobody can read a chart. */
  function widthOfContent(drawing: string): number {
    const { documentElement: root } = new DOMParser().parseFromString(drawing, "image/svg+xml");
    const hasSize = [root.getAttribute("width"), root.getAttribute("height")].some((size) =>
      /^[^%]+$/.test(size ?? ""),
    );
    return hasSize ? 0 : (root as unknown as SVGSVGElement).viewBox?.baseVal?.width || 0;
  }

  async function draw(file: Blob): Promise<DrawnPicture> {
    const drawing = await file.text();
    const image = new Image();
    image.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
    await image.decode();
    const growth = Math.max(1, widthOfContent(drawing) / image.width);
    const [width, height] = [image.width * growth, image.height * growth];
    const side = Math.max(width, height);
    let factor = Math.min(
      Math.max(scale, shortestSide / side),
      most.side / side,
      Math.sqrt(most.pixels / (width * height)),
    );
    const canvas = document.createElement("canvas");
    let pixels: string;
    do {
      canvas.width = Math.max(1, width * factor);
      canvas.height = Math.max(1, height * factor);
      canvas.getContext("2d")!.drawImage(image, 0, 0, canvas.width, canvas.height);
      pixels = canvas.toDataURL();
      if (pixels.length > longest) pixels = canvas.toDataURL("image/webp", 0.9);
      factor /= 2;
    } while (pixels.length > longest);
    return { pixels, width, height };
  }
}
