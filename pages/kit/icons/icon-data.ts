/** The drawing inside an SVG image of this size. It may stand in a page: what comes from outside has been cleaned. */
export interface Icon {
  readonly body: string;
  readonly width: number;
  readonly height: number;
}

/** The address of an icon as an image of its own. @public */
export function iconDataUrl({ body, width, height }: Icon, color?: string): string {
  const viewBox = `0 0 ${width} ${height}`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}" width="1em" height="1em">${body}</svg>`;
  const painted = color ? svg.replaceAll("currentColor", () => color) : svg;
  return `data:image/svg+xml;utf8,${encodeURIComponent(painted)}`;
}
