import type { UploadQueue } from "#/pages/client/uploads/upload-queue";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";

/** What the field of any kind of input gets. Its name, and what is said about it, come from the `Field` around it. */
export interface InputEntryProps {
  readonly schema: JsonSchema;
  readonly nullable: boolean;
  readonly value: unknown;
  readonly disabled: boolean;
  readonly onChange: (value: unknown) => void;
  /** For what takes a while: it changes the value that is there by then. */
  readonly onEdit: (change: (current: unknown) => unknown) => void;
  /** Files of this machine that are to be part of the value. They are on their way also while the form doesn't show. */
  readonly uploads: () => UploadQueue;
  /** Keeps the run waiting for what is still on its way. */
  readonly onWait: (isWaiting: boolean) => void;
}
