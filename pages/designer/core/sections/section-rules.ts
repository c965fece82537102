import type { HandleSource } from "#/pages/flow/handles/handle-source";
import type { SectionType } from "../section-type";
import type { ShowSettings } from "./section-store";

/** In what the lists of handles differ. */
export interface SectionRules {
  readonly scope: Exclude<ShowSettings["scope"], "node">;
  /** New handles are named after it. */
  readonly nameBase: "input" | "output" | "value";
  readonly kindRule: HandleSource["kindRule"];
  /** The side of the node on which links meet the rows. */
  readonly dotSide: "in" | "out";
  /** Outputs hold no values. */
  readonly holdsValues: boolean;
  /** Handles whose editor a package brings have sections of their own. */
  readonly takesPackageWidgets: boolean;
  /** What a node adds to the handles of its block can have such an editor, too. */
  readonly addsPackageWidgets: boolean;
  /** Who may only use a block sets its values here. */
  readonly usersSetValues: boolean;
}

const inputs: SectionRules = {
  scope: "input",
  nameBase: "input",
  kindRule: "input",
  dotSide: "in",
  holdsValues: true,
  takesPackageWidgets: true,
  addsPackageWidgets: true,
  usersSetValues: true,
};

const outputs: SectionRules = {
  scope: "output",
  nameBase: "output",
  kindRule: "output",
  dotSide: "out",
  holdsValues: false,
  takesPackageWidgets: false,
  addsPackageWidgets: false,
  usersSetValues: false,
};

/** Inside a flow, its inputs feed nodes and its outputs are fed by them, so they show on the other side. */
export const sectionRules = {
  inputs,
  outputs,
  value: {
    ...inputs,
    scope: "value",
    nameBase: "value",
    kindRule: "valueNode",
    dotSide: "out",
    takesPackageWidgets: false,
    addsPackageWidgets: false,
  },
  /** What a slotflow takes in addition shows on the node whose slot it fills, where there are no such editors. */
  subflowInput: { ...inputs, dotSide: "out", usersSetValues: false, addsPackageWidgets: false },
  subflowOutput: { ...outputs, dotSide: "in" },
  /** The inputs that a node adds to the slotflow in one of its slots. */
  subflowSlots: { ...inputs, scope: "slot", takesPackageWidgets: false, addsPackageWidgets: false },
} as const satisfies Partial<Record<SectionType, SectionRules>>;

export type HandleSectionType = keyof typeof sectionRules;
