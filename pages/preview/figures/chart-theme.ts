/*
 * Holds the colours and defaults that a chart gets from its theme. A light chart takes
 * lightTemplate only if the figure brings no template, while a dark one gets darkTemplate in any
 * case, along with the dark ground as paper and plot colour.
 */
import type { Fields } from "./fields";

/** Told apart on both grounds, and by people who see few colours. */
export const colorway = [
  "#6a6ce0",
  "#d17f16",
  "#1f9e89",
  "#d6526a",
  "#3d8fd6",
  "#9a6bd0",
  "#7f9a2e",
  "#c96a3b",
  "#4fa0a8",
  "#8a8fa3",
];

export const grounds = { light: "#ffffff", dark: "#0f1116" } as const;
export const lands = { light: "#eceef3", dark: "#20242d" } as const;

/** What a figure doesn't say itself. */
export const lightTemplate: Fields = {
  layout: { xaxis: { automargin: true }, yaxis: { automargin: true } },
};

const text = "#f3f4f6";
const grid = "rgba(255,255,255,0.12)";
const axis = {
  automargin: true,
  color: text,
  linecolor: "rgba(255,255,255,0.26)",
  tickcolor: "rgba(255,255,255,0.26)",
  gridcolor: grid,
  zerolinecolor: "rgba(255,255,255,0.2)",
};
/**
 * The walls of a 3D scene are filled only with showbackground on.
 */
const space = { ...axis, backgroundcolor: grounds.dark, showbackground: true };
const cells = { fill: { color: "#171a21" }, line: { color: grid } };

/**
 * A template only fills in what a figure leaves open, so dark colours that the figure sets itself
 * have to be changed elsewhere, by keepReadable.
 */
export const darkTemplate: Fields = {
  layout: {
    font: { color: text },
    legend: { bgcolor: "rgba(0,0,0,0)" },
    xaxis: axis,
    yaxis: axis,
    scene: { xaxis: space, yaxis: space, zaxis: space },
    polar: { bgcolor: grounds.dark, angularaxis: axis, radialaxis: axis },
    ternary: { bgcolor: grounds.dark, aaxis: axis, baxis: axis, caxis: axis },
    geo: {
      bgcolor: grounds.dark,
      landcolor: lands.dark,
      lakecolor: grounds.dark,
      countrycolor: grid,
      coastlinecolor: "rgba(255,255,255,0.26)",
    },
  },
  data: {
    table: [{ type: "table", header: { ...cells, fill: { color: "#262b35" } }, cells }],
  },
};
