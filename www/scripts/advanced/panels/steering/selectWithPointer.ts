/*
 * Turns a press into a drawn selection, and that into a zoom of the map or of the camera's
 * picture. An abort of the gesture before the drawing ends leaves nothing to zoom to.
 */
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { beginGesture } from './beginGesture';
import { selectPart } from './cutOut';
import { zoomTo } from './digitalPtz';
import { drawSelection } from './drawSelection';
import { hasRoom } from './moving';
import type { PanelContent } from './PanelContent';
import { zoomMap } from './steerMap';

/** Enlarges the part of a panel that a press draws a selection around. */
export async function selectWithPointer(
  content: PanelContent,
  press: PointerEvent,
  overlay: HTMLElement,
): Promise<void> {
  const { panel, camera, findPicture } = content;
  const gesture = beginGesture(panel);
  // The drawing doesn't wait for this answer. A no that comes after its end changes nothing, since
  // the gesture is aborted by then.
  void hasRoom(content, ptzDirections.zoomIn).then((isPossible) => isPossible || gesture.abort());
  const drawn = await drawSelection(press, overlay, gesture);
  if (!drawn) return;
  const { selection, remove } = drawn;
  const picture = findPicture();
  const part = picture && selectPart(selection, picture);
  if (!camera) zoomMap(content, selection, { width: overlay.clientWidth, height: overlay.clientHeight });
  else if (part) await zoomTo(panel, camera, part);
  // For a camera, the frame stays visible until zoomTo has resolved.
  remove();
}
