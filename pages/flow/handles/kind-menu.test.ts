/*
 * Checks each rule by what it leaves out, so a kind that the table has and the menu lacks fails
 * too.
 */
import { expect, test } from "vitest";
import { type WidgetKind, widgetKinds } from "../model/widget-kind";
import { kindMenu, kindRules } from "./kind-menu";

const all = Object.keys(widgetKinds) as WidgetKind[];
const applicators = ["anyOf", "allOf", "oneOf"];
/**
 * The `part` rule refuses just these, by their `outermost` fact.
 */
const outermost = [...applicators, "variable", "binary"];

test.each([
  ["input", ["allOf", "oneOf"]],
  ["output", applicators],
  ["valueNode", [...outermost, "any"]],
  ["restriction", [...applicators, "any"]],
  ["part", outermost],
  ["option", [...applicators, "variable"]],
  ["choice", [...outermost, "select", "multiSelect"]],
] as const)("the menu for %s offers all kinds but %j, and no empty group", (place, missing) => {
  const offered = kindMenu(kindRules[place]).flatMap((entry) => {
    if (typeof entry === "string") return entry;
    expect(entry.kinds).not.toEqual([]);
    return entry.kinds;
  });
  // Sorting leaves the menu's order unchecked, but a kind listed twice still fails.
  expect(offered.toSorted()).toEqual(
    all.filter((kind) => !(missing as readonly string[]).includes(kind)).toSorted(),
  );
});
