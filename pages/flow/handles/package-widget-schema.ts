import type { JsonSchema } from "../model/handle-definition";
import type { InputWidgetPackage } from "../workspace/input-widgets";

/** The schema of a handle whose editor a package brings, by its name "package::widget"; nothing for an unknown one. */
export function packageWidgetSchema(
  reference: string,
  packages: readonly Pick<InputWidgetPackage, "packageName" | "widgets">[],
): JsonSchema | undefined {
  const widget = packages
    .flatMap(({ packageName, widgets }) => widgets.map((each) => ({ packageName, ...each })))
    .find(({ packageName, name }) => `${packageName}::${name}` === reference);
  return widget && { ...widget.jsonSchema, "ui:widget": reference };
}
