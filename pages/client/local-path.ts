interface BridgeGlobals {
  readonly vscode?: { readonly webUtils: { getPathForFile(file: File): string } };
}

/** Where a picked or dropped file lies on this machine; nothing in the web build, and for what lies nowhere. */
export function localPathOf(file: File): string | undefined {
  return (globalThis as BridgeGlobals).vscode?.webUtils.getPathForFile(file) || undefined;
}
