import { stretchOf } from '@brinmoor/renderer/parts';
import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { isMade } from '../../items/isView';
import { fitInto, type Size, trueShape } from '../letterbox';

/** What is asked for in a panel without height or width: nobody is ever asked for nothing. */
const LEAST: Size = { width: 4, height: 3 };

/**
 * The size in which a frame is worth asking for. It has the shape of the picture, where that is known: a web service may
 * stretch a frame to whatever it is asked for.
 * @param percent of the panel's pixels, as the user has chosen it
 */
export function frameSizeFor(camera: Camera, panel: Size, percent: number): Size {
  const share = (side: number) => Math.ceil((side * devicePixelRatio * percent) / 100);
  const room = { width: share(panel.width || LEAST.width), height: share(panel.height || LEAST.height) };
  const shape = shapeOf(camera);
  if (!shape || shape.width <= 0 || shape.height <= 0) return room;
  const { width, height } = fitInto(shape, room);
  return { width: Math.max(1, width), height: Math.max(1, height) };
}

/** A dewarped view has no shape of its own. */
function shapeOf(camera: Camera): Size | undefined {
  const { resolution, digitalPtzView: view } = camera;
  const whole = resolution ?? undefined;
  if (!isMade(camera)) return whole && trueShape(whole);
  const part = view?.kind === digitalPtzTypes.normal ? view.rectangle : undefined;
  return part && { width: part.width, height: part.height * (whole ? stretchOf(whole) : 1) };
}
