const units = [
  ["T", 1e12],
  ["B", 1e9],
  ["M", 1e6],
  ["k", 1e3],
] as const;

/** An amount in dollars that fits a small place, such as "$1.2k". */
export function compactCreditAmount(value: string | number): string {
  const amount = Number(value);
  if (!Number.isFinite(amount)) return "--";
  const unit = units.find(([, size]) => amount / size >= 0.1);
  return unit ? `$${Math.round((amount / unit[1]) * 10) / 10}${unit[0]}` : `$${amount.toFixed(2)}`;
}
