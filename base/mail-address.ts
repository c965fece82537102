/** What a letter may begin with. Some programs would also attach files that an address names. */
const fields = new Set(["subject", "body", "cc", "bcc"]);

/** Tells whether an address only begins a letter to somebody: "mailto:tea@example.com?subject=Tea". */
export function isMailAddress(address: unknown): address is string {
  if (typeof address !== "string" || !/^mailto:[\w.!#$'*+/=^`{|}~,@-]+(\?|$)/i.test(address)) return false;
  if (address.length > 2000 || !URL.canParse(address)) return false;
  return [...new URL(address).searchParams.keys()].every((name) => fields.has(name.toLowerCase()));
}
