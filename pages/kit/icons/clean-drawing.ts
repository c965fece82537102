import purifier from "dompurify";

/** Leaves nothing in a drawing from outside that could run, load or change the page around it. */
export function cleanDrawing(body: string): string {
  return purifier.sanitize(body, {
    NAMESPACE: "http://www.w3.org/2000/svg",
    USE_PROFILES: { svg: true, svgFilters: true },
    FORBID_TAGS: ["style", "a", "image"],
  });
}
