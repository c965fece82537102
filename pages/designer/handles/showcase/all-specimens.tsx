import { DesignerSpecimens } from "#/pages/designer/kit/showcase/designer-specimens";
import { ConditionSpecimens } from "./condition-specimens";
import { HandleSpecimens } from "./handle-specimens";
import { SchemaSpecimens } from "./schema-specimens";
import { SectionSpecimens } from "./section-specimens";
import { ValueSpecimens } from "./value-specimens";

/** The widgets of the designer, and the editors of handles that are made of them. */
export function AllSpecimens() {
  return (
    <DesignerSpecimens>
      <ValueSpecimens />
      <ConditionSpecimens />
      <HandleSpecimens />
      <SectionSpecimens />
      <SchemaSpecimens />
    </DesignerSpecimens>
  );
}
