import { join } from 'node:path';
import type { Size } from './Driver';
import type { Programs } from './Programs';
import { waitFor } from './waitFor';

export const DISPLAY_PACKAGES = ['xvfb'];

/** A screen that nobody sees. `name` is for the setting DISPLAY; `file` holds its pixels at any moment, as XWD. */
export type Display = { name: string; file: string };

/** Pixels above the page. */
const ROOM_FOR_BARS = 60;

/**
 * Starts one that just holds a page of some size: pages ask for the size of the screen too, and a window has the
 * keyboard only while the pointer, which rests in the middle, is in it.
 */
export async function startDisplay(programs: Programs, { width, height }: Size): Promise<Display> {
  const screen = [
    '-screen',
    '0',
    `${width}x${height + ROOM_FOR_BARS}x24`,
    '-fbdir',
    programs.home,
    '-nocursor',
  ];
  // With `-displayfd` it takes a free display, and writes its number once it is ready. Without `-noreset` it would
  // begin anew whenever its last client has left, and turn away a browser that comes at that moment.
  const readOutput = programs.start(['Xvfb', '-displayfd', '1', '-noreset', ...screen]);
  const number = await waitFor('a display', () => /^\d+$/m.exec(readOutput())?.[0]);
  return { name: `:${number}`, file: join(programs.home, 'Xvfb_screen0') };
}
