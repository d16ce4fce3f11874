import type { ItemId } from '../ItemId';
import { COMMAND_PATIENCE } from '../request/ajax';
import type { Camera } from '../video';
import type { DigitalPtzRectangle } from '../video/DigitalPtzRectangle';
import type { DigitalPtzStart, DigitalPtzView } from '../video/DigitalPtzView';
import type { RectangleCallback } from './digitalPtz';

/**
 * Has the web service make a digital-PTZ view, which begins where the one before it was left. The callback gets it when it looks
 * there.
 *
 * @param searchId the recorded search that it shows, in place of the live picture
 */
export function beginView(
  camera: Camera,
  view: DigitalPtzView,
  callback: RectangleCallback,
  searchId?: ItemId,
): void {
  const stored = view.start && 'view' in view.start ? view.start : undefined;
  const onMade: RectangleCallback = async (status, made, first) => {
    if (!made || !first) return callback(status);
    // Where the one before it was steered just now, it is yet to be told where that has led.
    if (!view.isAnswered) await Promise.race([view.untilAnswered(), untilLate()]);
    let places: number;
    let shown: DigitalPtzRectangle | undefined;
    do {
      ({ places } = view);
      shown = await goToStart(made, view.start, first);
    } while (view.places > places); // the user has chosen another preset where they still see the view before
    made.digitalPtzView = view; // not before: where it is sent on the way is nobody's new wish
    view.ask()(shown);
    callback(status, made, view.rectangle ?? first);
  };
  camera.createDigitalPtzCamera(onMade, view.kind, searchId, stored?.view, stored?.slotIndex);
}

const untilLate = () => new Promise((resolve) => setTimeout(resolve, COMMAND_PATIENCE));

/** Gives the part that the view shows then, if anybody has told. */
function goToStart(
  made: Camera,
  start: DigitalPtzStart | undefined,
  first: DigitalPtzRectangle,
): Promise<DigitalPtzRectangle | undefined> {
  return new Promise((resolve) => {
    try {
      if (start && 'presetId' in start) {
        made.recallPtzPreset(start.presetId, () => resolve(undefined));
      } else if (start && 'rectangle' in start) {
        const { x, y, width, height } = start.rectangle;
        made.setDigitalPtzRectangle((_status, _view, shown) => resolve(shown), x, y, width, height);
      } else resolve(first);
    } catch {
      resolve(undefined); // The resource key is missing. The view is there all the same, and shows its whole camera.
    }
  });
}
