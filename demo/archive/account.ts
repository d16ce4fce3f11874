/** The way into the cloud archive. No import of Node.js here: browser tests read it too. */

/** Its address is that of the web service with this after it. Clips come from the origin itself. */
export const ARCHIVE_PATH = 'cloud';

export const ARCHIVE_ACCOUNT = { email: 'operator@example.test', password: 'pä ss&1' } as const;
