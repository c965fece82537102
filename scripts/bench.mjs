// `npm run bench`: measures the program against bare baselines; with a text, only the files whose names contain it.
import { fork } from "node:child_process";
import fs from "node:fs";
import path from "node:path";
import { build, buildBenches } from "./build.mjs";
import { needChromium } from "./chromium.mjs";
import { root } from "./root.mjs";

const names = fs
  .readdirSync(path.join(root, "bench"))
  .filter((name) => name.endsWith(".bench.ts") && name.includes(process.argv[2] ?? ""));
build("host", "pages");
await buildBenches(names);

const env = { ...process.env, NODE_ENV: "production", CHROMIUM: needChromium() };
const rows = [];
// One after the other, each in a process of its own, so that none meets another's work or leftovers.
for (const name of names) rows.push(...(await measure(name)));

const number = (value) => value.toFixed(value < 10 ? 2 : 0);
const table = rows.map(({ measure, ours, baseline, unit, bar }) => {
  const ratio = ours / baseline;
  const figures = [`${number(ours)} ${unit}`, `${number(baseline)} ${unit}`, number(ratio), String(bar)];
  return [measure, ...figures, ratio <= bar ? "" : "OVER"];
});
table.unshift(["", "ours", "baseline", "ratio", "bar", ""]);
const widths = table[0].map((_, column) => Math.max(...table.map((cells) => cells[column].length)));
for (const [measure, ...cells] of table) {
  const columns = cells.map((cell, column) => cell.padStart(widths[column + 1]));
  console.log([measure.padEnd(widths[0]), ...columns].join("  "));
}
process.exit(rows.every(({ ours, baseline, bar }) => ours / baseline <= bar) ? 0 : 1);

function measure(name) {
  const file = path.join(root, "out/bench", name.replace(/ts$/, "mjs"));
  return new Promise((resolve, reject) => {
    const child = fork(path.join(root, "scripts/run-bench.mjs"), [file], {
      cwd: root,
      env,
      execArgv: ["--expose-gc", "--enable-source-maps"],
    });
    let measured;
    child.on("message", (message) => (measured = message));
    child.on("exit", () => (measured ? resolve(measured) : reject(new Error(`${name} failed`))));
  });
}
