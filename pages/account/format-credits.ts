/** Credits, which are counted in US dollars: "$1.5", "$1,200". */
export function formatCredits(value: string | number): string {
  const credits = Number(value);
  if (!Number.isFinite(credits)) return "--";
  return `$${credits.toLocaleString(undefined, { maximumFractionDigits: credits >= 100 ? 0 : 2 })}`;
}
