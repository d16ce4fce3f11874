/**
 * What the log-in form of a web service and the browser client tell each other in local storage, each under a name of its own.
 * @param path that of one of the web service's pages: others may lie at the same origin
 */
type NoteOf<Name extends string> = (path: string) => `${Name} ${string}`;

const directoryOf = (path: string) => path.replace(/[^/]*$/, '');

/** A log-out from the web service that it has yet to answer. */
export const logoutNoteOf: NoteOf<'logout'> = (path) => `logout ${directoryOf(path)}`;

/** Who has logged in to the web service, until the client has heard of it. */
export const nameNoteOf: NoteOf<'name'> = (path) => `name ${directoryOf(path)}`;
