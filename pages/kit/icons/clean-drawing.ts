import purifier from "dompurify";

/** In styles, too, where a backslash can stand for any letter of it. Browsers pass over blanks in it. */
const otherPlace = /https?:|\/\/|\\/i;

purifier.addHook("uponSanitizeAttribute", (_element, attribute) => {
  if (otherPlace.test(attribute.attrValue.replaceAll(/\s/g, ""))) attribute.keepAttr = false;
});

/** Leaves nothing in a drawing from outside that could run, load or change the page around it. */
export function cleanDrawing(body: string): string {
  return purifier.sanitize(body, {
    NAMESPACE: "http://www.w3.org/2000/svg",
    USE_PROFILES: { svg: true, svgFilters: true },
    FORBID_TAGS: ["style", "a", "image"],
  });
}
