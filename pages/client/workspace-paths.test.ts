import { expect, test } from "vitest";
import { registryPackagePath, workspacePath } from "./workspace-paths";

test.each([
  { path: () => workspacePath("a", "..", "b.zv.yaml"), is: "/app/workspace/b.zv.yaml" },
  { path: () => workspacePath(), is: "/app/workspace" },
  { path: () => workspacePath("a/../../workspace-2"), is: undefined },
  {
    path: () => registryPackagePath("p-1.0", "icon.png"),
    is: "/root/.zavik-studio/registry-package-store/p-1.0/icon.png",
  },
  { path: () => registryPackagePath("p", "../q/secret"), is: undefined },
  { path: () => registryPackagePath("..", "local-package-store"), is: undefined },
  { path: () => registryPackagePath("", "q"), is: undefined },
])("a path leads to $is, or nowhere", ({ path, is }) => {
  if (is === undefined) expect(path).toThrow();
  else expect(path()).toBe(is);
});
