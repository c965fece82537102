import type { z } from "zod";
import type { ChatDataServiceContract, ProcedureName } from "#/contracts/chat-data/procedures";

type Input<Name extends ProcedureName> = z.output<ChatDataServiceContract[Name]["input"]>;
type Output<Name extends ProcedureName> = z.input<ChatDataServiceContract[Name]["output"]>;

/** How each procedure is answered for a user. Nothing tells the client that what it has is still current. */
export type Procedures = {
  [Name in ProcedureName]: (input: Input<Name>, userId: string) => Output<Name> | undefined;
};
