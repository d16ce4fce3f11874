import type { DemoOptions } from '../../../demo/steering';

/** What many a real site has, and every journey meets unless it says why not. */
export const HARD_WORLD: DemoOptions = { hangingRecorders: 2 };
