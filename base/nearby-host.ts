/** Names that no public network gives, and the addresses of this machine and of those beside it. Browsers write "[::1]". */
const nearby = [
  /^[^.:]+$/,
  /\.(localhost|local|localdomain|lan|home|home\.arpa|internal|intranet|corp|private)$/,
  /^(0|10|127)\.\d+\.\d+\.\d+$/,
  /^(169\.254|192\.168|172\.(1[6-9]|2\d|3[01])|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7]))\.\d+\.\d+$/,
  /^\[(::1?|f[cd][\da-f]{2}:.*|fe[89ab][\da-f]:.*)\]$/,
];

/** Tells whether an address leads to this machine or to one in its own network. */
export function isNearby({ hostname }: URL): boolean {
  const host = hostname.replace(/\.$/, "");
  const [, high, low] = /^\[::ffff:([\da-f]+):([\da-f]+)\]$/.exec(host) ?? [];
  const known =
    high && low ? new URL(`http://${Number(`0x${high}`) * 0x10000 + Number(`0x${low}`)}`).hostname : host;
  return nearby.some((pattern) => pattern.test(known));
}
