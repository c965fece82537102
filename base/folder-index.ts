/** Finds all paths below a folder, however deep, without a look at the others. */
export function folderIndex(paths: Iterable<string>): (folder: string) => readonly string[] {
  const inOrder = [...paths].toSorted(); // so that all that lies in a folder stands together
  return (folder) => {
    const beginning = `${folder}/`;
    let [start, end] = [0, inOrder.length];
    while (start < end) {
      const middle = (start + end) >> 1;
      if (inOrder[middle]! < beginning) start = middle + 1;
      else end = middle;
    }
    while (inOrder[end]?.startsWith(beginning)) end++;
    return inOrder.slice(start, end);
  };
}
