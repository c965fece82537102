/** How a text of the user is shown: whole, folded, or as its beginning with the rest in a dialog. */
interface LongText {
  readonly mode: "normal" | "collapsible" | "preview";
  /** What is shown of it while it is folded. */
  readonly preview: string;
}

const longestPreview = 6_000;

/** The image editor tells the assistant by which tool to edit. What the user wants stands at the end. */
const editTool = "`connector_execute_action`";
const userInstruction = /\n(?:User instruction: |用户说明：)(.+)/s;

/** A text of the user without what the program has told the assistant in their name. */
export function ownWordsOf(text: string): string {
  const start = text.indexOf(editTool);
  return (start >= 0 && userInstruction.exec(text.slice(start))?.[1]) || text;
}

export function classifyLongText(text: string): LongText {
  const wanted = ownWordsOf(text);
  if (wanted !== text) return { mode: "collapsible", preview: wanted };
  const lineCount = text.split("\n").length;
  if (text.length >= 20_000 || lineCount >= 200) {
    const isWhole = text.length <= longestPreview;
    return { mode: "preview", preview: isWhole ? text : `${text.slice(0, longestPreview).trimEnd()}\n...` };
  }
  return { mode: text.length >= 1_400 || lineCount >= 12 ? "collapsible" : "normal", preview: text };
}
