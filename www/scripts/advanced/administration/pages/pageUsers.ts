import type { PageScript } from '../ConfigPage';

/** The user accounts of a system, and their groups. */
export const start: PageScript = () => {};
