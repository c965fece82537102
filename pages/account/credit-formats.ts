/** Credits are US dollars. Each place writes them in its own way; all of them say "--" for what is no amount. */
type Credits = string | number;

const units = [
  ["T", 1e12],
  ["B", 1e9],
  ["M", 1e6],
  ["k", 1e3],
] as const;

/** What one has or buys: "$1.5", "$1,200". */
export function formatCredits(value: Credits): string {
  return inLocale(value, (credits) => (credits >= 100 ? 0 : 2));
}

/** What an invitation has brought, which may be little: "$1.2346". */
export function formatInviteBalance(value: Credits): string {
  return inLocale(value, (credits) => (credits < 10 ? 4 : 2));
}

/** In a small place that keeps its width: "$0.2k", "$99.50", "-$5.00". */
export function compactCreditAmount(value: Credits): string {
  return signed(
    value,
    (credits) => inUnits(credits, (count) => `${Math.round(count * 10) / 10}`) ?? `$${credits.toFixed(2)}`,
  );
}

/** Among other figures: "$12.5", "-$1.5k". */
export function formatCreditAmount(value: number): string {
  return signed(
    value,
    (credits) => inUnits(credits, (count) => trimFixed(count, 1)) ?? `$${trimFixed(credits, 2)}`,
  );
}

/** A share of the credits: "4.6%", "46%". */
export function formatPercent(percent: number): string {
  return `${trimFixed(percent, percent < 10 ? 1 : 0)}%`;
}

function inLocale(value: Credits, digitsOf: (credits: number) => number): string {
  return signed(value, (credits) => {
    const maximumFractionDigits = digitsOf(credits);
    return `$${credits.toLocaleString(undefined, { maximumFractionDigits })}`;
  });
}

/** An account can be overdrawn. The sign stands before the currency. */
function signed(value: Credits, format: (credits: number) => string): string {
  const credits = Number(value);
  if (!Number.isFinite(credits)) return "--";
  const text = format(Math.abs(credits));
  return credits < 0 ? `-${text}` : text;
}

/** Small amounts are written without a unit. */
function inUnits(credits: number, format: (count: number) => string): string | undefined {
  const unit = units.find(([, size]) => credits / size >= 0.1);
  return unit && `$${format(credits / unit[1])}${unit[0]}`;
}

function trimFixed(value: number, digits: number): string {
  return String(Number(value.toFixed(digits)));
}
