import { digitalPtzTypes, ptzTypes } from '../head/mediaTypes';
import type { Camera } from '../video';
import type { DigitalPtzRectangle } from '../video/DigitalPtzRectangle';

/**
 * Learns what a digital-PTZ view shows by now, once it has been told all: only the web service knows how far each step has moved it.
 * Gives nothing where that doesn't tell. It never does of a dewarped view.
 */
export function learnPlace(camera: Camera): Promise<DigitalPtzRectangle | undefined> {
  const view = camera.digitalPtzView;
  if (!view || camera.ptzType !== ptzTypes.digital || view.kind === digitalPtzTypes.dewarp)
    return Promise.resolve(view?.rectangle);
  const made = camera.cloneCamera(); // its session may end before its turn comes
  const isFree = view.untilAnswered(); // requests can overtake each other
  const note = view.ask();
  return isFree.then(
    () =>
      new Promise((resolve) => {
        made.getDigitalPtzRectangle((_status, _view, rectangle) => {
          note(rectangle);
          resolve(rectangle);
        });
      }),
  );
}
