/** Makes a call whose failure must stop nothing else: it is logged under `message`, and the work goes on. */
export function attempt(message: string, call: () => void): void {
  try {
    call();
  } catch (error) {
    console.error(message, error);
  }
}
