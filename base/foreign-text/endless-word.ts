/** Between these letters, a browser looks in a dictionary for places to break a line, and for one without blanks it takes seconds. */
const unparted = String.raw`[\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]`;
/** Such a text may break anywhere. */
export const endlessWord = new RegExp(`(?<!${unparted})${unparted}{1000}`, "u");
