/** A random version-4 UUID that nobody can guess. */
export function generateUuid(): string {
  const digits = crypto.getRandomValues(new Uint8Array(36));
  return "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx".replaceAll(/[xy]/g, (place, index: number) => {
    const digit = digits[index]! & 0xf;
    return (place === "x" ? digit : (digit & 0x3) | 0x8).toString(16);
  });
}
