import type { PageScript } from '../ConfigPage';

/** Logs in to systems, and keeps or forgets their log-ins. */
export const start: PageScript = () => {};
