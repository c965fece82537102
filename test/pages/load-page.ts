const pages = import.meta.glob("./*.tsx");

/** Puts what a file of this folder exports under the name `bench`, where tests call it. */
async function loadPage(name: string): Promise<void> {
  Object.assign(globalThis, { bench: await pages[`./${name}.tsx`]!() });
}

Object.assign(globalThis, { loadPage });
