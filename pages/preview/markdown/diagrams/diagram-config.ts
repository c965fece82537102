import type { MermaidConfig } from "mermaid";

/** Slices and bars that lie side by side must be told apart. */
const sliceColours = [
  "--brand-highlight",
  "--code-name",
  "--success",
  "--warning-mark",
  "--danger",
  "--text-4",
];

/** The branches of mind maps, histories and the like, which would be black on black in the dark theme. */
const branches = Array.from({ length: 12 }, (_, index) => [`cScale${index}`, `git${index}`]).flat();

/** All about a chart that isn't drawn by its numbers. */
const chartWords = ["title", "dataLabel", "legendText"]
  .concat(
    ["x", "y"].flatMap((axis) => ["Title", "Label", "Tick", "Line"].map((part) => `${axis}Axis${part}`)),
  )
  .map((part) => `${part}Color`);

/** Some shapes of a mind map expect their words to stand around the middle, and letters in drawings begin there. */
const middleWords = `.mindmap-node > .label[transform^="translate(0,"] { text-anchor: middle }`;

/** A line would go on through the words that stand on it. */
const wordsOnLines = `.edgeLabel rect { opacity: 1 }`;

/** What a diagram can't choose for itself: how it is secured, and how it is dressed. */
const secure = [
  "secure",
  "securityLevel",
  "startOnLoad",
  "maxTextSize",
  "suppressErrorRendering",
  "maxEdges",
  "theme",
  "darkMode",
  "themeCSS",
  "themeVariables",
  "fontFamily",
  "altFontFamily",
  "htmlLabels",
  "flowchart",
  "class",
];

/** How diagrams are drawn in the colours of the page. */
export function diagramConfig(isDark: boolean): MermaidConfig {
  const page = getComputedStyle(document.body);
  const colour = (name: string) => page.getPropertyValue(name);
  return {
    startOnLoad: false,
    securityLevel: "strict",
    secure,
    suppressErrorRendering: true,
    theme: "base",
    darkMode: isDark,
    fontFamily: page.fontFamily,
    htmlLabels: false,
    fontSize: 14,
    // Close together, so that the words stay large enough to read where the diagram must shrink.
    flowchart: { nodeSpacing: 28, rankSpacing: 32, padding: 10, subGraphTitleMargin: { top: 4, bottom: 12 } },
    sequence: { mirrorActors: false, actorMargin: 32, messageMargin: 28, height: 40, width: 120 },
    gantt: { useWidth: 720, axisFormat: "%m-%d" }, // with the year, each date would reach into the next
    themeCSS: `${middleWords} ${wordsOnLines} .grid .tick line { stroke: ${colour("--fill-6")} }`,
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
      rowOdd: colour("--fill-2"),
      rowEven: colour("--fill-1"),
      sectionBkgColor: colour("--fill-2"),
      altSectionBkgColor: colour("--fill-1"),
      excludeBkgColor: colour("--fill-3"),
      doneTaskBkgColor: colour("--fill-5"),
      doneTaskBorderColor: colour("--fill-7"),
      activeTaskBkgColor: colour("--brand-fill-strong"),
      activeTaskBorderColor: colour("--brand-highlight"),
      critBkgColor: colour("--danger-fill"),
      critBorderColor: colour("--danger"),
      ...(isDark && Object.fromEntries(branches.map((name) => [name, colour("--fill-6")]))),
      ...Object.fromEntries(sliceColours.map((name, index) => [`pie${index + 1}`, colour(name)])),
      xyChart: {
        plotColorPalette: sliceColours.map(colour).join(","),
        backgroundColor: colour("--fill-1"),
        ...Object.fromEntries(chartWords.map((name) => [name, colour("--text-1")])),
      },
      pieOpacity: "1",
      pieSectionTextColor: colour("--fill-1"),
      pieStrokeColor: colour("--fill-1"),
      pieOuterStrokeWidth: "0",
      pieTitleTextSize: "15px",
      pieSectionTextSize: "14px",
      pieLegendTextSize: "14px",
    },
  };
}
