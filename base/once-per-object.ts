/** Makes something of an object once, whoever asks and how often. The object may not change in place. */
export function oncePerObject<From extends object, Made>(make: (from: From) => Made): (from: From) => Made {
  const known = new WeakMap<From, { readonly made: Made }>();
  return (from) => {
    let entry = known.get(from);
    if (!entry) known.set(from, (entry = { made: make(from) }));
    return entry.made;
  };
}
