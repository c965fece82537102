import { DesignerSpecimens } from "#/pages/designer/kit/showcase/designer-specimens";
import { CardSpecimens } from "./card-specimens";
import { ConditionSpecimens } from "./condition-specimens";
import { HandleSpecimens } from "./handle-specimens";
import { SchemaSpecimens } from "./schema-specimens";
import { ValueSpecimens } from "./value-specimens";

/** The widgets of the designer, and the editors of handles that are made of them. */
export function AllSpecimens() {
  return (
    <DesignerSpecimens>
      <ValueSpecimens />
      <ConditionSpecimens />
      <HandleSpecimens />
      <CardSpecimens />
      <SchemaSpecimens />
    </DesignerSpecimens>
  );
}
