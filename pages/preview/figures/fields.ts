/** A part of a figure, whose shape only the renderer knows in full. */
export type Fields = Readonly<Record<string, unknown>>;
