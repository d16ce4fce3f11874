import type { PageScript } from '../ConfigPage';

/** A camera's name and its on-screen text. */
export const start: PageScript = () => {};
