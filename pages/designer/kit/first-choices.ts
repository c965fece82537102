/** More would take long to draw, and nobody looks through them: people search. */
export const mostChoices = 200;

/**
 * The first of what a menu offers in several groups, with what is chosen, and how many others there are. A very long group
 * leaves room for those behind it.
 */
export function firstChoices<Choice>(
  groups: readonly (readonly Choice[])[],
  isChosen: (choice: Choice) => boolean = () => false,
) {
  const share = fairShare(groups.slice(0, mostChoices).map(({ length }) => length));
  let roomForChosen = mostChoices;
  let others = 0;
  const shown = groups.map((group, place) => {
    const room = place < mostChoices ? share : 0;
    const first = group.filter((choice, index) => index < room || (isChosen(choice) && roomForChosen-- > 0));
    others += group.length - first.length;
    return first;
  });
  return { shown, others };
}

/** As many as each group may show, so that all together have room: what short ones leave is for the long ones. */
function fairShare(lengths: readonly number[]): number {
  let room = mostChoices;
  for (const [index, length] of lengths.toSorted((a, b) => a - b).entries()) {
    const share = Math.floor(room / (lengths.length - index));
    if (length > share) return share;
    room -= length;
  }
  return mostChoices;
}
