import { fieldsOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";

/** What stands in data for something that can't be written there: a secret, a file's bytes, a program's variable. */
export interface InternalValue {
  /** "secret", "bin", "var-python", "var-nodejs", "var-unknown", or what a newer engine may call it. */
  readonly kind: string;
  readonly value?: string;
}

export function internalValueOf(data: unknown): InternalValue | undefined {
  if (typeof data === "string") {
    const [, type, value] = /^\$\{\{([^:]+):([^}]+)\}\}$/.exec(data) ?? [];
    return type && value ? { kind: kindOf(type), value } : undefined;
  }
  const { __ZAVIK_TYPE__: type, value } = fieldsOf(data);
  return typeof type === "string" ? { kind: kindOf(type, fieldsOf(value)["executor"]) } : undefined;
}

function kindOf(type: string, executor: unknown = "unknown"): string {
  if (type === "ZV_SECRET" || type === "ZV_CREDENTIAL") return "secret";
  if (type === "zavik/bin") return "bin";
  return type === "zavik/var" ? `var-${plainText(executor)}` : type;
}
