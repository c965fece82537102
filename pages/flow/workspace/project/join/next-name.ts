/** The name with the next number that is free: "sum#1" becomes "sum#2", "tea" becomes "tea2", "a#1.py" becomes "a#2.py". */
export function nextName(name: string, isTaken: (name: string) => boolean): string {
  const [, base = "", digits, extension = ""] = /^(.*?)(\d*)(\.\w+)?$/s.exec(name) ?? [];
  let number = Number(digits || 1);
  do number++;
  while (isTaken(`${base}${number}${extension}`));
  return `${base}${number}${extension}`;
}
