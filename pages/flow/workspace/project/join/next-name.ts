/** The name with the next number that is free: "sum#1" becomes "sum#2", "tea" becomes "tea2", "a#1.py" becomes "a#2.py". */
export function nextName(name: string, isTaken: (name: string) => boolean): string {
  const { 1: digits, 2: extension = "", index } = /(?<!\d)(\d*)(\.\w+)?$/.exec(name)!;
  const base = name.slice(0, index);
  let number = Number(digits || 1);
  do number++;
  while (isTaken(`${base}${number}${extension}`));
  return `${base}${number}${extension}`;
}
