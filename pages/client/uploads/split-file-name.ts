/** "report.final" and "pdf". A name that only begins with a dot has no extension. */
export function splitFileName(name: string): readonly [base: string, extension: string] {
  const dot = name.lastIndexOf(".");
  return dot > 0 ? [name.slice(0, dot), name.slice(dot + 1)] : [name, ""];
}
