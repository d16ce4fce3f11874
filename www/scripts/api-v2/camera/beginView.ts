import type { ItemId } from '../ItemId';
import { COMMAND_PATIENCE } from '../request/ajax';
import type { Camera } from '../video';
import type { DigitalPtzRectangle } from '../video/DigitalPtzRectangle';
import type { DigitalPtzView } from '../video/DigitalPtzView';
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
    made.digitalPtzView = view;
    // Where the one before it was steered just now, it is yet to be told where that has led.
    if (!view.isAnswered) await Promise.race([view.untilAnswered(), untilLate()]);
    let places: number;
    do {
      const isThere = goToStart(made, view, first);
      places = view.places;
      await isThere;
    } while (view.places > places); // the user has chosen another preset where they still see the view before
    callback(status, made, view.rectangle ?? first);
  };
  camera.createDigitalPtzCamera(onMade, view.kind, searchId, stored?.view, stored?.slotIndex);
}

const untilLate = () => new Promise((resolve) => setTimeout(resolve, COMMAND_PATIENCE));

function goToStart(made: Camera, view: DigitalPtzView, first: DigitalPtzRectangle): Promise<void> {
  const { start } = view;
  return new Promise((resolve) => {
    const proceed = () => resolve();
    try {
      if (start && 'presetId' in start) {
        made.recallPtzPreset(start.presetId, proceed);
      } else if (start && 'rectangle' in start) {
        const { x, y, width, height } = start.rectangle;
        made.setDigitalPtzRectangle(proceed, x, y, width, height);
      } else {
        view.ask()(first);
        proceed();
      }
    } catch {
      proceed(); // The resource key is missing. The view is there all the same, and shows its whole camera.
    }
  });
}
