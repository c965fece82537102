import { detectMediaKind, type MediaKind } from "#/pages/client/media-kind";

/** A file that a text names in a mark such as "[image:/tmp/a.png]". */
export interface MarkedFile {
  readonly kind: MediaKind;
  /** Its address or path. */
  readonly address: string;
}

const marks = /\[(image|video|audio|file-preview):\s*([^\s[\]][^[\]]*)\]/g;
const openMark = /\[(?:image|video|audio|file-preview):[^[\]]*$/;

/** Takes the marks out of a text, to show the files below it. In a text that grows, the mark that is being written waits. */
export function takeMediaMarks(
  text: string,
  isGrowing: boolean,
): { readonly text: string; readonly files: readonly MarkedFile[] } {
  const files: MarkedFile[] = [];
  const rest = text.replace(marks, (_, kind: string, address: string) => {
    files.push({
      // A text may name tens of thousands, and only a few are looked at.
      get kind() {
        return kind === "file-preview" ? detectMediaKind(address) : (kind as MediaKind);
      },
      address,
    });
    return "";
  });
  return { text: (isGrowing ? rest.replace(openMark, "") : rest).trimEnd(), files };
}
