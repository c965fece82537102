// oxlint-disable-next-line no-restricted-imports -- the reference to compare with
import { posix } from "node:path";
import { expect, test, vi } from "vitest";
import { posixPath, staysInside } from "./posix-path";

test("agrees with the system's own rules from the working directory /", () => {
  // `posix.resolve` starts from the process's working directory, while `posixPath` reads from "/";
  // without this the results for relative paths would differ.
  vi.spyOn(process, "cwd").mockReturnValue("/");
  const pieces = ["", "/", "//", ".", "..", "a", "b", "a.b", ".a", "a/", "/a", "./", "../"];
  // Thirteen pieces in threes give 2197 texts, some of them alike, such as "/" + "" + "" and "" +
  // "/" + ""; the set below tests each once.
  const paths = pieces.flatMap((a) => pieces.flatMap((b) => pieces.map((c) => a + b + c)));
  for (const path of new Set(paths)) {
    const results = (of: Omit<typeof posixPath, "isParent">) => [
      ...[of.dirname(path), of.extname(path), of.isAbsolute(path), of.normalize(path), of.resolve(path)],
      ...pieces.map((other) => [
        of.basename(path, other),
        of.join(path, other, "b"),
        of.relative(path, other),
        of.relative(other, path),
        of.resolve(other, path),
      ]),
    ];
    expect(results(posixPath), path).toEqual(results(posix));
  }
});

test("names the argument that is no text, and never reads beyond an absolute path", () => {
  const wrong = 5 as unknown as string;
  // Both arguments are wrong, and `basename` checks the extension first.
  expect(() => posixPath.basename(wrong, wrong)).toThrow('"ext"');
  expect(() => posixPath.relative("a", wrong)).toThrow('"to"');
  expect(() => posixPath.resolve("a", wrong)).toThrow('"paths[1]"');
  // `resolve` goes from the last argument to the first and stops at an absolute one, so the number
  // is never checked.
  expect(posixPath.resolve(wrong, "/a")).toBe("/a");
});

// `byText` is the bare comparison of prefixes, `staysInside` the one after resolving: "/a/../b"
// begins with "/a/" but resolves to "/b", and "/a/" resolves to the folder itself.
test.each([
  { path: "/a/b", folder: "/a", byText: true, staysInside: true },
  { path: "/a/../b", folder: "/a", byText: true, staysInside: false },
  { path: "/a/b/../c", folder: "/a/", byText: true, staysInside: true },
  { path: "b/../../c", folder: "/a", byText: false, staysInside: false },
  { path: "b", folder: "/a", byText: false, staysInside: true },
  { path: "/ab", folder: "/a", byText: false, staysInside: false },
  { path: "/a/", folder: "/a", byText: true, staysInside: false },
  { path: "/a", folder: "/", byText: true, staysInside: true },
])("$path in $folder", (row) => {
  expect(posixPath.isParent(row.path, row.folder)).toBe(row.byText);
  expect(staysInside(row.path, row.folder)).toBe(row.staysInside);
});
