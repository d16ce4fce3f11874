import type { PageScript } from '../ConfigPage';

/** The network devices of a system. */
export const start: PageScript = () => {};
