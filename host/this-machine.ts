/**
 * Tells whether a path leads to a place on this machine. Even a look at a file of another one would tell that machine who
 * the user is.
 */
export const isOnThisMachine = (path: string): boolean => /^([a-z]:[\\/]|[\\/](?![\\/?]))/i.test(path);
