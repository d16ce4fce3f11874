import { canMove, forgetRoom } from './canMove';
import { Hold } from './Hold';
import type { PanelContent } from './PanelContent';
import { canMoveMap, moveMap } from './steerMap';

/** Whether what a panel shows can go any further in a direction. */
export async function hasRoom({ camera, map }: PanelContent, direction: string): Promise<boolean> {
  if (camera) return canMove(camera, direction);
  return !map?.zoom || canMoveMap(map, direction);
}

/** Takes hold of the camera in a panel, where there is one that the user may move. */
export function takeHold(content: PanelContent): Hold | undefined {
  const { panel, camera, isSteerable } = content;
  if (!camera || !isSteerable) return undefined;
  const hold = new Hold(panel, camera);
  hold.signal.addEventListener('abort', () => content.onChange());
  return hold;
}

/**
 * Moves a map by one step, and a camera until its hold ends, wherever the pointer is. Resolves when it moves, or is known not to:
 * on a slow network, that takes a while.
 */
export async function moveContent(content: PanelContent, direction: string, hold?: Hold): Promise<void> {
  forgetRoom();
  if (hold) await hold.moveIfPossible(direction);
  else if (!content.camera) moveMap(content, direction);
}
