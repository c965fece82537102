/** A dictionary whose keys can't collide with inherited names. */
export const NullPrototypeObject = function () {} as unknown as new <T = unknown>() => Record<string, T>;
NullPrototypeObject.prototype = Object.create(null) as object;
