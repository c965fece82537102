/** Between these letters, a browser looks in a dictionary for places to break a line: in a word without end, for seconds. */
const unparted = String.raw`[\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]`;
/** Such a text may break anywhere. */
export const endlessWord = new RegExp(`(?<!${unparted})${unparted}{1000}`, "u");
