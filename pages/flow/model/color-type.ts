/** How a colour is edited. It is always stored as a code such as "#7D7FE9". */
export const colorTypes = ["RGB", "HSV", "HEX", "HEX8"] as const;
export type ColorType = (typeof colorTypes)[number];
