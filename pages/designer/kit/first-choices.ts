/** More would take long to draw, and nobody looks through them: people search. */
const most = 200;

/** The first of what a menu offers in several groups, and how many others there are. */
export function firstChoices<Choice>(groups: readonly (readonly Choice[])[]) {
  let room = most;
  let others = 0;
  const shown = groups.map((group) => {
    const first = group.slice(0, room);
    room -= first.length;
    others += group.length - first.length;
    return first;
  });
  return { shown, others };
}
