/** In a style, in a script, or in the names of classes that mean one. */
const ground = /\bbackground\w*(?:-\w+)?\s*[:=]|\bbgcolor\b|\bbg-\w/i;

/** Whether a document says on what its words stand, be it only for a part of it. */
export const hasOwnGround = (html: string): boolean => ground.test(html);
