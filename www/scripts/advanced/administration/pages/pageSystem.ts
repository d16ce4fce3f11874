import type { PageScript } from '../ConfigPage';

/** The tabs of a system. */
export const start: PageScript = () => {};
