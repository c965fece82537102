/*
 * A reference finds a widget only when package and name both match in full, and then replaces the
 * "ui:widget" that the package wrote.
 */
import { expect, test } from "vitest";
import { packageWidgetSchema } from "./package-widget-schema";

test("a package's widget gives the schema that its package wrote, with its own name", () => {
  const widgets = [{ name: "map", label: "map", jsonSchema: { type: "object", "ui:widget": "text" } }];
  const packages = ["self", "maps"].map((packageName) => ({ packageName, widgets }));
  expect(packageWidgetSchema("maps::map", packages)).toEqual({ type: "object", "ui:widget": "maps::map" });
  // Both packages bring "map", yet "map" alone finds neither.
  expect(["maps::", "::map", "map", "other::map"].map((name) => packageWidgetSchema(name, packages))).toEqual(
    [undefined, undefined, undefined, undefined],
  );
});
