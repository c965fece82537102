/** Nobody looks for what stands further behind. Thousands of entries may share one text of a million letters. */
const longest = 10_000;

/** As much of a text as a search looks at. */
export const searchedPart = (text: string): string => text.slice(0, longest);

/** Tells which texts hold what somebody looks for, in small letters or capitals. */
export function textSearch(query: string): (text: string | undefined) => boolean {
  const wanted = query.trim().toLowerCase();
  return (text = "") => searchedPart(text).toLowerCase().includes(wanted);
}
