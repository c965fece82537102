import type { HandleSource } from "#/pages/flow/handles/handle-source";
import type { SchemaWidgetStore } from "#/pages/flow/handles/schema-widget-store";

/** What the settings of one position in a schema need. */
export interface SettingsProps {
  readonly widget: SchemaWidgetStore;
  /** Where the rows stand in their tree, as `TreeLines` draws it. */
  readonly level: string;
  readonly disabled: boolean;
  /** Only for a handle as a whole: what can be set of it where it takes a variable. */
  readonly source?: Pick<HandleSource, "role" | "serializeForCache$" | "executorName$">;
}
