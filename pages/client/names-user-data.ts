import { namesSecret } from "./vault-reference";
import { namesUserFile } from "./workspace-paths";

/** Tells whether a value from outside names something of the user's vault or files, which a run would hand over. */
export const namesUserData = (value: unknown): boolean => namesSecret(value) || namesUserFile(value);
