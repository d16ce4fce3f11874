import type { PageScript } from '../ConfigPage';

/** A system's name and machine. */
export const start: PageScript = () => {};
