import type { PictureRule } from "./shell/shell";

/**
 * Lets pages show pictures from the web only if these are pixels. A drawing is a program: a thousand letters can take hours
 * to draw, and the page that shows it waits. Its address doesn't tell, and the pages can't read what most hosts answer.
 */
export function drawingsRefused(pageOrigin: string): PictureRule {
  return ({ url, headers }) => {
    const types = Object.entries(headers).find(([name]) => name.toLowerCase() === "content-type")?.[1] ?? [];
    return url.startsWith(`${pageOrigin}/`) || !types.some((type) => /svg/i.test(type));
  };
}
