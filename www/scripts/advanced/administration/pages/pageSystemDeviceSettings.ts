import type { PageScript } from '../ConfigPage';

/** What a system knows of a device of its own. */
export const start: PageScript = () => {};
