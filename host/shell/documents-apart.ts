/** Gives each sandboxed document a process of its own. In a common one an endless loop would stop all others. */
export const documentsApart = "IsolateSandboxedIframes:grouping/per-document";
