import type { PageScript } from '../ConfigPage';

/** The settings of this client. */
export const start: PageScript = () => {};
