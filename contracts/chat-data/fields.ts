import { z } from "zod";

/** Milliseconds since the epoch. */
export const Time = z.int().positive();

export const Language = z.enum(["zh-CN", "en"]);
export type Language = z.infer<typeof Language>;

export const JsonRecord = z.record(z.string(), z.unknown());
export type JsonRecord = z.infer<typeof JsonRecord>;

export const PageQuery = z.object({
  limit: z.int().min(1).max(100).optional(),
  skip: z.int().min(0).optional(),
});
export type PageQuery = z.infer<typeof PageQuery>;

export const SuccessResult = z.object({ success: z.literal(true) });

/** A record that keeps keys it doesn't list. Its type names only the listed ones, so that a typing error shows. */
export function open<Shape extends z.ZodRawShape>(shape: Shape): z.ZodObject<Shape> {
  return z.looseObject(shape) as unknown as z.ZodObject<Shape>;
}

/** A value that is taken as it comes. The type tells what writers put there; the service doesn't look. */
export function unchecked<Value>() {
  return z.custom<Value>();
}

/** An update that must change something once unlisted keys are gone. */
export function patch<Record extends z.ZodObject>(kind: string, record: Record) {
  return record.refine((updates) => Object.values(updates).some((value) => value !== undefined), {
    error: `${kind} patch must include at least one property`,
  });
}
