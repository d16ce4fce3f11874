/**
 * The name under which local storage notes a log-out from a web service, until that has confirmed it.
 * @param path that of one of its pages: others may lie at the same origin
 */
export const logoutNoteOf = (path: string): string => `logout ${path.replace(/[^/]*$/, '')}`;
