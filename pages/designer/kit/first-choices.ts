/** More would take long to draw, and nobody looks through them: people search. */
export const mostChoices = 200;

/** The first of what a menu offers in several groups, with what is chosen, and how many others there are. */
export function firstChoices<Choice>(
  groups: readonly (readonly Choice[])[],
  isChosen: (choice: Choice) => boolean = () => false,
) {
  let room = mostChoices;
  let roomForChosen = mostChoices;
  let others = 0;
  const shown = groups.map((group) => {
    const first = group.filter((choice) => room-- > 0 || (isChosen(choice) && roomForChosen-- > 0));
    others += group.length - first.length;
    return first;
  });
  return { shown, others };
}
