import { join } from 'node:path';
import type { Programs } from './Programs';
import { waitFor } from './waitFor';

export const DISPLAY_PACKAGES = ['xvfb'];

/** A screen that nobody sees. `name` is for the setting DISPLAY; `file` holds its pixels at any moment, as XWD. */
export type Display = { name: string; file: string };

export async function startDisplay(programs: Programs): Promise<Display> {
  const screen = ['-screen', '0', '2000x1400x24', '-fbdir', programs.home, '-nocursor'];
  // With `-displayfd` it takes a free display, and writes its number once it is ready. Without `-noreset` it would
  // begin anew whenever its last client has left, and turn away a browser that comes at that moment.
  const readOutput = programs.start(['Xvfb', '-displayfd', '1', '-noreset', ...screen]);
  const number = await waitFor('a display', () => /^\d+$/m.exec(readOutput())?.[0]);
  return { name: `:${number}`, file: join(programs.home, 'Xvfb_screen0') };
}
