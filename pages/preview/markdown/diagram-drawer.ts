import mermaid from "mermaid";
import { CachedLoader } from "#/base/cached-loader";
import type { Picture } from "../pictures/picture";

/** Diagrams by their source. Those that were drawn are there at once when their place comes into sight again. */
export const drawings = { light: drawingsFor(false), dark: drawingsFor(true) };

function drawingsFor(isDark: boolean): CachedLoader<string, Picture> {
  return new CachedLoader((source) => drawDiagram(source, isDark), { capacity: 100 });
}

let count = 0;

/** Slices that lie side by side must be told apart. */
const sliceColours = [
  "--brand-highlight",
  "--code-name",
  "--success",
  "--warning-mark",
  "--danger",
  "--text-4",
];

/**
 * Draws a diagram in the colours of the page. It becomes an image, which can neither run anything nor touch the page.
 * Fails where the source has a mistake.
 */
async function drawDiagram(source: string, isDark: boolean): Promise<Picture> {
  const page = getComputedStyle(document.body);
  const colour = (name: string) => page.getPropertyValue(name);
  mermaid.initialize({
    startOnLoad: false,
    securityLevel: "strict",
    suppressErrorRendering: true,
    theme: "base",
    darkMode: isDark,
    fontFamily: page.fontFamily,
    htmlLabels: false,
    fontSize: 14,
    // Close together, so that the words stay large enough to read where the diagram must shrink.
    flowchart: { nodeSpacing: 28, rankSpacing: 32, padding: 10 },
    sequence: { mirrorActors: false, actorMargin: 32, messageMargin: 28, height: 40, width: 120 },
    gantt: { useWidth: 720 },
    themeVariables: {
      fontSize: "14px",
      background: colour("--fill-1"),
      primaryColor: colour("--fill-3"),
      primaryTextColor: colour("--text-1"),
      primaryBorderColor: colour("--fill-7"),
      secondaryColor: colour("--fill-4"),
      tertiaryColor: colour("--fill-2"),
      lineColor: colour("--text-3"),
      textColor: colour("--text-1"),
      edgeLabelBackground: colour("--fill-1"),
      noteBkgColor: colour("--fill-4"),
      noteTextColor: colour("--text-1"),
      noteBorderColor: colour("--fill-6"),
      ...Object.fromEntries(sliceColours.map((name, index) => [`pie${index + 1}`, colour(name)])),
      pieOpacity: "1",
      pieSectionTextColor: colour("--fill-1"),
      pieStrokeColor: colour("--fill-1"),
      pieOuterStrokeWidth: "0",
      pieTitleTextSize: "15px",
      pieSectionTextSize: "14px",
      pieLegendTextSize: "14px",
    },
  });
  const { svg } = await mermaid.render(`diagram-${++count}`, source);
  const [, width, height] = /viewBox="[-\d.]+ [-\d.]+ ([\d.]+) ([\d.]+)"/.exec(svg) ?? [];
  return {
    url: `data:image/svg+xml,${encodeURIComponent(svg)}`,
    alt: source,
    width: Math.ceil(Number(width)),
    height: Math.ceil(Number(height)),
  };
}
