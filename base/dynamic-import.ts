/** Loads a code module from an address that is known only at run time. @public */
export function dynamicImport(address: string): Promise<unknown> {
  return import(/* @vite-ignore */ address);
}
