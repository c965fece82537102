// Part of `npm run check`: finds the theme variables, icons and class names of the pages that nobody defines, or one theme
// alone, and the variables, class names and texts that nobody uses.
import fs from "node:fs";
import { createRequire } from "node:module";
import path from "node:path";
import { root } from "./root.mjs";

/** The widget library sets these on its popups, and the scroll bars read theirs. */
const ofWidgets = /^--os-|^--(anchor|available|popup|positioner)-(width|height)$|^--transform-origin$/;

const files = readFolder("pages");
const styles = files.filter(({ name }) => name.endsWith(".css"));
const code = files.filter(({ name }) => !name.endsWith(".css"));

const faults = [
  ...checkVariables(),
  ...styles.flatMap(checkThemes),
  ...checkIcons(),
  ...styles.flatMap(checkClasses),
  ...checkTexts(),
];
for (const fault of new Set(faults)) console.error(fault);
process.exit(faults.length > 0 ? 1 : 0);

function readFolder(folder) {
  return fs
    .readdirSync(path.join(root, folder), { recursive: true, encoding: "utf8" })
    .filter((name) => /\.(css|tsx?)$/.test(name) && !name.includes(".test."))
    .map((name) => ({ name, text: fs.readFileSync(path.join(root, folder, name), "utf8") }));
}

/** Code names a text by its key, or puts the key together, as in `billing.${kind}`, or of "chat.tools" and a name. */
function checkTexts() {
  const source = [...code, ...readFolder("host"), ...readFolder("texts")]
    .filter(({ name }) => !name.startsWith("source"))
    .map(({ text }) => text)
    .join("\n");
  const named = new Set(Array.from(source.matchAll(/["']([\w.-]+)["']/g), ([, key]) => key));
  const patterns = Array.from(source.matchAll(/`((?:[\w.-]|\$\{[^`{}]*\})+)`/g), ([, key]) => key)
    .filter((key) => key.includes("${") && /\w\./.test(key.replaceAll(/\$\{.*?\}/g, "")))
    .map((key) => new RegExp(`^${key.replaceAll(".", "\\.").replaceAll(/\$\{.*?\}/g, ".*")}$`));
  const isUsed = (key) =>
    named.has(key) ||
    Array.from(key.matchAll(/\./g)).some(({ index }, nth) => nth > 0 && named.has(key.slice(0, index))) ||
    patterns.some((pattern) => pattern.test(key));
  return readFolder("texts/source").flatMap(({ name, text }) =>
    Array.from(text.matchAll(/^ {2}"?([\w.-]+)(@\d+)?"?: \{(.*?)\},$/gms)).flatMap(
      ([, key, count, wordings]) => [
        ...(isUsed(key) ? [] : [`texts/source/${name}: nobody uses ${key}`]),
        // Only English has a wording of its own for one thing.
        ...(count || /\bzh: /.test(wordings) ? [] : [`texts/source/${name}: ${key} has no Chinese text`]),
      ],
    ),
  );
}

function checkVariables() {
  const used = namesIn(files, /var\((--[\w-]+)/g);
  const inStyles = namesIn(styles, /(--[\w-]+)\s*:/g);
  const inCode = namesIn(code, /["'](--[\w-]+)["']/g);
  // Code puts some names together: "--edge-" and a kind.
  const beginnings = used.map(({ name }) => name).filter((name) => name.endsWith("-"));
  const isUnknown = ({ name }) =>
    !ofWidgets.test(name) && !beginnings.some((begin) => name.startsWith(begin));
  return [
    ...without(used, [...inStyles, ...inCode])
      .filter(isUnknown)
      .map(says("isn't defined")),
    ...without(inStyles, [...used, ...inCode])
      .filter(isUnknown)
      .map(says("isn't used")),
  ];
}

/** What one theme defines the other needs too, unless a rule for both has it. */
function checkThemes(style) {
  // On paper the dark theme has the colours of the light one.
  const rules = /\.zavik-theme-(light|dark)(?:,\s*\.zavik-theme-dark)?\s*\{([^}]*)\}/g;
  const variablesIn = (text) => namesIn([{ ...style, text }], /(--[\w-]+)\s*:/g);
  const variablesOf = (theme) =>
    Array.from(style.text.matchAll(rules)).flatMap(([, name, rule]) =>
      name === theme ? variablesIn(rule) : [],
    );
  const ofBoth = variablesIn(style.text.replaceAll(rules, ""));
  const [light, dark] = ["light", "dark"].map(variablesOf);
  return [
    ...without(light, [...dark, ...ofBoth]).map(says("isn't defined in the dark theme")),
    ...without(dark, [...light, ...ofBoth]).map(says("isn't defined in the light theme")),
  ];
}

function checkIcons() {
  const load = createRequire(import.meta.url);
  return namesIn(code, /\bi-([a-z\d-]+:[a-z\d-]+)/g)
    .filter(({ name }) => {
      const [set, icon] = name.split(":");
      const { icons, aliases = {} } = load(`@iconify-json/${set}/icons.json`);
      return !(icon in icons || icon in aliases);
    })
    .map(says("isn't in its icon set"));
}

/** Compares a file of styles with the code that imports it. */
function checkClasses(style) {
  if (!style.name.endsWith(".module.css")) return [];
  const text = style.text.replaceAll(/:global\((:is\([^)]*\)|[^)]*)\)/g, "");
  const defined = namesIn([{ ...style, text }], /\.([a-z][\w-]*)(?=[^{};]*\{)/gi).map(({ file, name }) => ({
    file,
    name: name.replaceAll(/-+(\w)/g, (_, letter) => letter.toUpperCase()), // as code knows it
  }));
  const users = code.flatMap((file) =>
    Array.from(file.text.matchAll(/import (\w+) from "(.+\.css)"/g), ([, word, from]) => ({
      ...file,
      word,
      from,
    })).filter(({ from }) => path.join(path.dirname(file.name), from) === path.normalize(style.name)),
  );
  const used = users.flatMap((user) => namesIn([user], new RegExp(`\\b${user.word}\\.(\\w+)`, "g")));
  const usesAny = users.some(({ text: source, word }) => source.includes(`${word}[`));
  return [
    ...without(used, defined).map(says(`isn't in ${style.name}`)),
    ...(usesAny ? [] : without(defined, used).map(says("isn't used"))),
  ];
}

function namesIn(sources, pattern) {
  return sources.flatMap(({ name: file, text }) =>
    Array.from(text.matchAll(pattern), ([, name]) => ({ file, name })),
  );
}

function without(found, others) {
  const names = new Set(others.map(({ name }) => name));
  return found.filter(({ name }) => !names.has(name));
}

function says(what) {
  return ({ file, name }) => `pages/${file}: ${name} ${what}`;
}
