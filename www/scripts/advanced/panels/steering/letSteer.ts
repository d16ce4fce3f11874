/*
 * Fills a panel's overlay with the nine press areas, then sets up the cursor marks and the
 * steering by pointer, wheel and keyboard, which share the same content and the same optional
 * signal.
 */
import { render } from 'lit-html';
import { drawAreas } from './areas';
import type { PanelContent } from './PanelContent';
import { showCursors } from './showCursors';
import { steerWithKeyboard } from './steerWithKeyboard';
import { steerWithPointer } from './steerWithPointer';
import { steerWithWheel } from './steerWithWheel';

/** Lets all kinds of hands steer what a panel shows. */
export function letSteer(
  content: PanelContent,
  panel: HTMLElement,
  overlay: HTMLElement,
  signal?: AbortSignal,
): void {
  render(drawAreas(), overlay);
  showCursors(content, panel, overlay, signal);
  steerWithPointer(content, panel, overlay, signal);
  steerWithWheel(content, panel, signal);
  steerWithKeyboard(content, panel, signal);
}
