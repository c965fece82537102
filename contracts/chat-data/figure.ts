import { z } from "zod";

const Fields = z.record(z.string(), z.unknown());

/** A chart in the plot renderer's JSON form. Keys that aren't listed pass through. */
export const FigureSpec = z.looseObject({
  version: z.string(),
  figure: z.looseObject({ data: z.array(Fields), layout: Fields, frames: z.array(Fields).optional() }),
  /** With `mapPreset` a figure asks for a certain map. */
  meta: Fields.optional(),
});
export type FigureSpec = z.infer<typeof FigureSpec>;
