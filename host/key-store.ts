import { fieldsOf } from "#/base/read-fields";
import type { KeyStoreAnswer } from "#/contracts/host/key-store";
import type { Desktop } from "./shell/shell";

/** Encrypts or decrypts a text for the page, which keeps what is encrypted itself. */
export async function answerKeyStoreRequest(
  desktop: Pick<Desktop, "protect" | "reveal">,
  request: unknown,
): Promise<KeyStoreAnswer> {
  const { protect, reveal } = fieldsOf(request);
  if (typeof protect === "string") {
    const bytes = await desktop.protect(protect);
    return bytes && Buffer.from(bytes).toString("base64");
  }
  if (typeof reveal === "string") return desktop.reveal(Buffer.from(reveal, "base64"));
  throw new TypeError("The key store protects and reveals texts only");
}
