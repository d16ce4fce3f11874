/**
 * The oldest browsers that the clients run in, mostly the web views of phones from years ago. Written down, since the build
 * tool's own choice moves on with the years. `refuseOldBrowsers.ts` turns away all that are older.
 */
export const TARGETS = { chrome: '111', edge: '111', firefox: '115', safari: '16.4' };

/** In the words of the build tool. */
export const buildTarget = Object.entries(TARGETS).map(([name, version]) => name + version);
