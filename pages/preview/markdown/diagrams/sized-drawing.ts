interface SizedDrawing {
  readonly svg: string;
  readonly width: number;
  readonly height: number;
}

/** Gives a drawing the size and the ground of its own that it needs elsewhere than on the page. */
export function sizedDrawing(svg: string, ground: string): SizedDrawing {
  const [, ...size] = /viewBox="\S+ \S+ (\S+) (\S+)"/.exec(svg) ?? [];
  const [width, height] = size.map((length) => Math.ceil(Number(length))) as [number, number];
  const end = svg.indexOf(">");
  const opening = svg
    .slice(0, end)
    .replace(/ height="[^"]*"/, "") // some kinds of diagrams have one already
    .replace('width="100%"', `width="${width}" height="${height}"`)
    .replace('style="', `style="background: ${ground}; `);
  return { svg: opening + svg.slice(end), width, height };
}
