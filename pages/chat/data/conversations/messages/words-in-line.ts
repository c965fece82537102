/** Tells whether a line of the text has all words of one of these rows, in their order, whatever stands between them. */
export function hasWordsInLine(text: string, rows: readonly (readonly RegExp[])[]): boolean {
  return text.split(/[\n\r\u2028\u2029]/).some((line) => rows.some((words) => followEachOther(words, line)));
}

/** One search a word: a single expression for all would try every combination in a long line. */
function followEachOther(words: readonly RegExp[], line: string): boolean {
  let rest = line;
  return words.every((word) => {
    const found = word.exec(rest);
    rest = found ? rest.slice(found.index + found[0].length) : "";
    return found !== null;
  });
}
