/**
 * Draws words and counts from a small seeded generator and goes round a fixed ring of blocks until
 * the text is long enough. Since all choices come from the one state, their order matters: one
 * more draw anywhere changes everything after it.
 */
const words =
  "the client keeps a resumable session with server and folds every delta into one message so that nothing is lost when socket drops".split(
    " ",
  );
const chinese = "客户端会把每一段增量合并到同一条消息里即使网络断开也不会丢失内容";

/** An answer as a model writes it: headings, prose in two languages, lists, code and tables. The same for each seed. */
export function sampleAnswer(length: number, seed = 1): string {
  let state = seed >>> 0;
  // Seed 1 makes the state 1015568748, so a limit of 10 gives 8. The state stays below 2^32, which
  // keeps the product under 2^53 and therefore exact.
  const random = (limit: number) => (state = (state * 1664525 + 1013904223) >>> 0) % limit;
  const word = () => words[random(words.length)]!;
  const list = <Item>(count: number, make: (index: number) => Item) =>
    Array.from({ length: count }, (_, index) => make(index));
  const styledWord = () => {
    if (random(11) === 0) return `**${word()}**`;
    return random(17) === 0 ? `\`${word()}\`` : word();
  };
  // The number of words is drawn anew after each one.
  const sentence = () => {
    const said: string[] = [];
    // A sentence has at least 8 words and at most 19.
    for (let count = 0; count < 8 + random(12); count++) said.push(styledWord());
    return `${said.join(" ")}. `;
  };

  const blocks = [
    (number: number) => `\n## Section ${number}\n\n`,
    prose,
    prose,
    () =>
      `\n\`\`\`ts\n${list(6 + random(10), (index) => `const value${index} = compute(${random(999)}, "${word()}");`).join("\n")}\n\`\`\`\n\n`,
    prose,
    () =>
      `\n| name | size | note |\n|---|---|---|\n${list(4 + random(5), () => `| ${word()} | ${random(999)} | ${word()} |`).join("\n")}\n\n`,
    () => `${list(3 + random(4), () => `- ${sentence()}`).join("\n")}\n\n`,
  ];
  function prose(): string {
    return `${sentence()}${sentence()}${chinese.slice(0, 8 + random(20))}。${sentence()}\n\n`;
  }
  let text = "";
  // The ring has seven blocks, so headings come out as Section 1, Section 8 and so on.
  for (let count = 0; text.length < length; count++) text += blocks[count % blocks.length]!(count + 1);
  // The cut may fall inside a block and leave a code fence or a table unfinished.
  return text.slice(0, length);
}
