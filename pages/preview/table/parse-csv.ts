/** Where two part the fields of as many lines, the one that comes first does: what follows stands in numbers and words. */
const separators = ["\t", ";", ","];

/** The rows of a CSV text, by whichever sign parts its fields. One in quotes may hold signs, line ends and doubled quotes. */
export function parseCsv(text: string): string[][] {
  const separator = separatorOf(text);
  const fields = new RegExp(
    `(?:"([^"]*(?:""[^"]*)*)"|([^${separator}\\r\\n]*))(${separator}|\\r?\\n|\\r|$)`,
    "g",
  );
  const rows: string[][] = [];
  let row: string[] = [];
  for (const [, quoted, plain = "", end] of text.matchAll(fields)) {
    row.push(quoted?.replaceAll('""', '"') ?? plain);
    if (end === separator) continue;
    if (row.length > 1 || row[0] !== "") rows.push(row);
    row = [];
  }
  return rows;
}

/** The sign that stands equally often in most lines. Titles, notes and empty lines may stand around them. */
function separatorOf(text: string): string {
  const lines = separators.map(() => new Map<number, number>());
  let counts = separators.map(() => 0);
  for (const [sign] of text.matchAll(/(?<![^\t;,\r\n])"[^"]*(?:""[^"]*)*"|[\t;,\n\r]|$/g)) {
    if (sign.startsWith('"')) continue;
    const index = separators.indexOf(sign);
    if (index >= 0) counts[index]!++;
    else {
      for (const [place, count] of counts.entries()) {
        if (count > 0) lines[place]!.set(count, (lines[place]!.get(count) ?? 0) + 1);
      }
      counts = separators.map(() => 0);
    }
  }
  const mostLines = lines.map((each) => Math.max(0, ...each.values()));
  return separators[mostLines.indexOf(Math.max(...mostLines))]!;
}
