/** Signs that turn the order of letters round. */
const direction = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** Nobody reads more of a name, and a line of a million letters takes a window long to draw. */
const longest = 1000;
/** There a file tells its kind. */
const ending = 10;

/** A name that somebody else has given, as one sees it: with such a sign in it "gnp.exe" would read "exe.png". */
export function shownName(name: string): string {
  const whole = name.length > longest ? `${name.slice(0, longest - ending)}…${name.slice(-ending)}` : name;
  return whole.replaceAll(direction, "");
}
