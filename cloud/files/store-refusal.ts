import { HttpError } from "../http/http-error";

/** A refusal of the object store, which tells some of its reasons in fields of their own. */
export class StoreRefusal extends HttpError {
  constructor(
    status: number,
    message: string,
    code: string,
    readonly details: Readonly<Record<string, string>> = {},
  ) {
    super(status, message, code);
  }
}
