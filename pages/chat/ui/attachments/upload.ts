import { generateUuid } from "#/base/uuid";

/** A file that the user attaches, on its way to where the cloud can read it. */
export interface Upload {
  readonly id: string;
  readonly file: File;
  readonly state: UploadState;
}

export type UploadState =
  | { readonly kind: "compressing" }
  | { readonly kind: "uploading"; readonly percent: number }
  | { readonly kind: "done"; readonly url: string }
  | { readonly kind: "failed"; readonly message: string; readonly isPaymentRequired: boolean };

export const uploadStart: UploadState = { kind: "uploading", percent: 0 };

/** Each file is another one, also where two have the same name. */
export function createUpload(file: File, state = uploadStart): Upload {
  return { id: generateUuid(), file, state };
}

export function fileNameOf(file: File): string {
  return file.name.trim() || "attachment";
}

export function isUnderWay({ state }: Upload): boolean {
  return state.kind === "compressing" || state.kind === "uploading";
}
