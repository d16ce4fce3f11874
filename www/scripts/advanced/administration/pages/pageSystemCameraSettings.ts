import type { PageScript } from '../ConfigPage';

/** A camera with its device, a preview and the tabs that change it. */
export const start: PageScript = () => {};
