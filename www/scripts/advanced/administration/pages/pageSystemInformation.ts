import type { PageScript } from '../ConfigPage';

/** What a system is, and its plug-ins. */
export const start: PageScript = () => {};
