// The borders between the rooms of the house. The linter's rule "house/borders" holds every import to these tables.
import path from "node:path";

/**
 * Open to every room but base, whose empty list below lets it stand on nothing but itself.
 */
const shared = ["base", "channel", "contracts", "texts"];
/** Models, stores and pure rules stand on these, and run without a page. */
const ground = [...shared, "pages/client", "pages/session"];
/**
 * For rooms that draw: the ground, and the components to draw with.
 */
const views = [...ground, "pages/kit", "pages/preview"];
/**
 * Covers model, workspace and handles at once, since a place takes in whatever lies under its
 * path.
 */
const flow = ["pages/flow"];
/**
 * The empty path holds any file, by the first test in liesIn.
 */
const everything = [""];

/** Each room with those from which it may import, beside itself. A room inside another one has its own line. */
const rooms = {
  base: [],
  channel: shared,
  contracts: shared,
  texts: shared,
  bridge: shared,
  host: [...shared, "bridge", "package.json"],
  cloud: shared,

  "pages/client": shared,
  "pages/frames": [...shared, "pages/client"],
  "pages/kit": [...shared, "pages/client"],
  "pages/session": [...ground, "pages/kit"],
  "pages/preview": views,

  "pages/flow/model": ground,
  "pages/flow/workspace": [...ground, "pages/flow/model"],
  "pages/flow/handles": [...ground, ...flow],

  "pages/account": views,
  "pages/packages": [...views, ...flow],
  "pages/vault": views,
  "pages/storage": views,

  "pages/chat/data": [...ground, "pages/flow/workspace"],
  "pages/chat/render": [...views, "pages/account", "pages/chat/data", "pages/packages"],
  "pages/chat/ui": [...views, "pages/account", "pages/storage", "pages/chat", "pages/packages"],

  "pages/designer/core": [...ground, ...flow],
  "pages/designer/blocks": [...ground, ...flow, "pages/designer/core"],
  "pages/designer/kit": [...views, ...flow, "pages/designer/core"],
  "pages/designer/handles": [...views, ...flow, "pages/designer", "pages/vault", "pages/storage"],
  "pages/designer/canvas": [...views, ...flow, "pages/designer", "pages/vault", "pages/storage"],

  "pages/apps": [
    ...views,
    ...flow,
    "pages/packages",
    "pages/designer",
    "pages/vault",
    "pages/storage",
    "pages/chat",
  ],

  "pages/shell": [...shared, "pages"],
  "pages/main.tsx": [...shared, "pages"],
  scripts: everything,
  test: everything,
  bench: everything,
  "vite.config.ts": everything,
  "vitest.setup.ts": everything,
  "vitest.view-setup.ts": everything,
};

/** What a feature offers to the rooms outside it. The rest are its insides. */
const offers = {
  "pages/account": [
    "account-info",
    "account-pages",
    "credit-formats",
    "invitations/credit-invite-button",
    "purchase/add-credits-button",
    "purchase/credit-purchase-modal",
    "purchase/plans",
    "side-nav-credit-usage",
    "use-credit-balance",
  ],
  "pages/apps": ["app-pages"],
  "pages/chat": [
    "data/chat-store-of",
    "data/workflows",
    "ui/chat-pages",
    "ui/side-list/side-nav-chat-panel",
    "ui/sub-session-panel",
    "ui/workflow-seat",
  ],
  "pages/designer": [
    "handles/showcase/designer-showcase-page",
    "blocks",
    "canvas",
    "core",
    "kit/file-editor",
    "kit/replaced-text",
    "kit/use-text-change",
  ],
  "pages/flow/model/manifest": [
    "handle-formats",
    "manifest",
    "manifest-record",
    "manifest-tables",
    "node-manifest",
  ],
  "pages/flow/model/yaml": [
    "aliases",
    "check-room",
    "parse-ahead",
    "random-yaml",
    "too-long-error",
    "yaml-layout",
    "yaml-lines",
    "yaml-text",
  ],
  "pages/storage": [
    "cloud-file-links",
    "cloud-file-picker",
    "cloud-path-picker",
    "data/dropped-files",
    "data/memory-cloud-files",
    "disks/driver-add",
    "explorer/file-icon",
    "side-nav-uploads",
  ],
  "pages/vault": ["picker/vault-picker", "vault-pages", "vault-store"],
};

/**
 * Who may use which packages. Any other is open to all.
 * @type {[RegExp, string[]][]}
 */
const packages = [
  [
    /^electron$/,
    ["", "-browser", "-desktop", "-session", "-window"]
      .map((part) => `host/shell/electron${part}`)
      .concat("bridge/electron", "bridge/electron-documents"),
  ],
  [/^node:/, ["host", "cloud", "scripts", "test", "bench", "vite.config.ts"]],
  [/^@base-ui\//, ["pages/kit"]],
  [/^@xyflow\//, ["pages/designer/canvas", "bench"]],
  [
    /^react(-|$)/,
    [
      "bench",
      "test",
      "pages/main.tsx",
      "pages/shell",
      "pages/apps",
      "pages/packages",
      "pages/account",
      "pages/storage",
      "pages/vault",
    ]
      .concat(["pages/kit", "pages/session", "pages/preview", "pages/chat/render", "pages/chat/ui"])
      .concat(["pages/designer/kit", "pages/designer/handles", "pages/designer/canvas"]),
  ],
];

/** Who may write `<img>`, `<video>` or `<audio>`: they know what to heed with those from outside, or show none. */
const drawers = [
  "pages/kit/watched-image",
  "pages/preview/media/media-element",
  "pages/kit/user-avatar",
  "pages/account/invitations/invite-page",
  "pages/shell",
  "bench",
  "test",
];

/** Schemas would weigh more than the pages that read them, but for those that pages need at run time. */
const schemasOfPages = [
  "contracts/content-policy",
  "contracts/deployment",
  "contracts/host",
  "contracts/own-services",
];

/**
 * The character after the room's name must be a slash or a dot. So "pages/chat" holds
 * pages/chat/ui/x, and "bridge/electron" holds bridge/electron.ts but not
 * bridge/electron-documents.ts, which therefore needs an entry of its own.
 */
const liesIn = (file, room) =>
  room === "" || file === room || (/^[/.]/.test(file.slice(room.length)) && file.startsWith(room));
const isIn = (file, places) => places.some((place) => liesIn(file, place));
/**
 * The first key that fits wins, in the order of the table, so a room written above one that lies
 * inside it would hide the inner one. Gives undefined if none fits.
 */
const keyOf = (file, table) => Object.keys(table).find((place) => liesIn(file, place));

/** What is wrong with an import, if anything is. Files are named by their path from the root, without an ending. */
function faultOf(file, target, isType) {
  const room = keyOf(file, rooms);
  const isOwn = liesIn(target, room);
  // For example, a file of pages/vault may import pages/kit/button, which its line allows through
  // `views`, but nothing of pages/storage. A target that lies in no room is named by its own path.
  if (!isOwn && !isIn(target, rooms[room]))
    return `${room} may not import from ${keyOf(target, rooms) ?? target}`;
  // A permitted room isn't open as a whole: pages/designer/canvas may import
  // pages/vault/vault-store, which is offered, but not pages/vault/vault-service. Features without
  // a line in `offers` are open, and the feature's own files, bench and test are exempt.
  const feature = keyOf(target, offers);
  if (feature && !liesIn(file, feature) && !isIn(file, ["bench", "test"])) {
    const offered = offers[feature].map((name) => `${feature}/${name}`);
    // An offered folder offers all that lies in it: "core" of pages/designer covers
    // pages/designer/core/x too.
    if (!isIn(target, offered))
      return `${target} is among the insides of ${feature}, which offers it to nobody`;
  }
  // Types are gone at run time, so importing them costs the pages nothing. As a value,
  // contracts/vault is refused to them, while contracts/host passes.
  if (!isType && liesIn(file, "pages") && liesIn(target, "contracts") && !isIn(target, schemasOfPages)) {
    return "pages take the types of records only: their schemas stay out of the build";
  }
  return undefined;
}

const borders = {
  create(context) {
    const root = context.cwd;
    // The tables are written with slashes, and on Windows the relative path has backslashes.
    const file = path.relative(root, context.filename).replaceAll("\\", "/");
    // Test files may use any package, load schemas and write media elements. The rules on rooms
    // and offers hold for them as well.
    const isTest = /\.test\.tsx?$/.test(file);
    const check = ({ source, importKind, exportKind, specifiers = [] }) => {
      const name = source?.value;
      // An export of the file's own names has no source, and a dynamic import may compute its
      // path. Neither gives a string to look up.
      if (typeof name !== "string") return;
      // Either the whole statement is marked as a type, or each name in it is. The length is
      // tested because every() is true of an empty list: a bare import, which does run the module,
      // would pass for a type.
      const isType =
        importKind === "type" ||
        exportKind === "type" ||
        (specifiers.length > 0 && specifiers.every((specifier) => specifier.importKind === "type"));
      // Names that begin with a dot or # are files of the program and go by rooms; the others are
      // packages. A package is refused if a pattern fits it and this file isn't among that
      // pattern's users, as with react in pages/client. Without a fault the result is false or
      // undefined, and nothing is reported.
      const message = /^[.#]/.test(name)
        ? faultOf(file, targetOf(file, name), isType || isTest)
        : packages.some(([pattern, users]) => pattern.test(name) && !isIn(file, users)) &&
          !isTest &&
          `${name} is not for ${keyOf(file, rooms)}`;
      if (message) context.report({ node: source, message });
    };
    return {
      // Asked of the file itself, so a new folder needs its line in `rooms` even if its files
      // import nothing.
      Program(node) {
        if (!keyOf(file, rooms))
          context.report({ node, message: "this file lies in no room of scripts/borders.mjs" });
      },
      // Only the plain lower-case elements match; a component named Video passes.
      JSXOpeningElement(node) {
        if (/^(img|video|audio)$/.test(node.name.name) && !isTest && !isIn(file, drawers))
          context.report({
            node,
            message: "it may come from outside: take PictureImage, DesignerIcon or a player",
          });
      },
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

/**
 * Brings both ways of naming a file to the form of the tables: from pages/vault/vault-page.tsx,
 * "./use-vault" and "#/pages/vault/use-vault" both give pages/vault/use-vault.
 */
function targetOf(file, name) {
  const target = name.startsWith("#/") ? name.slice(2) : path.posix.join(path.posix.dirname(file), name);
  // Takes off a query or a TypeScript ending, whichever comes last. Other endings stay, so
  // "./x.css?inline" keeps its .css.
  return target.replace(/\?.*$|\.tsx?$/, "");
}

export default { meta: { name: "house" }, rules: { borders } };
