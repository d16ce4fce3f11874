import type { RectangleCallback } from '../../api-v2/camera/digitalPtz';
import { digitalPtzTypes } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import { isMade } from './isView';

const rectangles = new WeakMap<Camera, DigitalPtzRectangle>();
/** The last request about what a view shows. The next one waits for it, since requests can overtake each other. */
const changes = new WeakMap<Camera, Promise<unknown>>();

/** What a digital-PTZ view shows, or is to show when it is made, as far as anybody has told; in pixels of its camera. */
export const rectangleOf = (view: Camera): DigitalPtzRectangle | undefined => rectangles.get(view);

export const noteRectangle = (view: Camera, rectangle: DigitalPtzRectangle): void =>
  void rectangles.set(view, rectangle);

/** Resolves when `rectangleOf` tells what was asked for last. */
export const untilKnown = async (view: Camera): Promise<unknown> => changes.get(view);

/** Has a view show another part of its camera. Resolves when the web service has answered. */
export function showPart(view: Camera, { x, y, width, height }: DigitalPtzRectangle): Promise<void> {
  let tellAnswered = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    tellAnswered = resolve;
  });
  const onAnswer: RectangleCallback = (_status, _view, shown) => {
    if (shown) noteRectangle(view, shown);
    tellAnswered();
  };
  view.setDigitalPtzRectangle(onAnswer, x, y, width, height);
  changes.set(view, isAnswered);
  return isAnswered;
}

/** Learns what a view shows by now. Only the web service knows how far each step has moved it. A dewarped view has no rectangle. */
export function readRectangle(view: Camera): Promise<DigitalPtzRectangle | undefined> {
  if (!isMade(view) || view.digitalPtzType === digitalPtzTypes.dewarp)
    return Promise.resolve(rectangleOf(view));
  const made = view.cloneCamera(); // its search may end before its turn comes
  const answer = untilKnown(view).then(
    () =>
      new Promise<DigitalPtzRectangle | undefined>((resolve) => {
        made.getDigitalPtzRectangle((_status, _view, rectangle) => {
          if (rectangle) noteRectangle(view, rectangle);
          resolve(rectangle);
        });
      }),
  );
  changes.set(view, answer);
  return answer;
}
