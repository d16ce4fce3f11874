import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { claimPress, isFree } from '../../kit/pointer/claimPress';
import { directionOf } from './areas';
import { beginGesture } from './beginGesture';
import { selectPart } from './cutOut';
import { zoomTo } from './digitalPtz';
import { drawSelection } from './drawSelection';
import { followPress } from './followPress';
import type { PanelContent } from './PanelContent';

const { none, zoomIn } = ptzDirections;

/** Whether presses select, and don't steer. */
export const isSelecting = ({ ctrlKey, altKey }: { ctrlKey: boolean; altKey: boolean }): boolean =>
  ctrlKey || altKey;

/** Lets presses on the overlay of a panel steer what it shows, or select a part of it. */
export function steerWithPointer(content: PanelContent, overlay: HTMLElement, signal?: AbortSignal): void {
  const onPress = (press: PointerEvent) => {
    if (!isFree(press) || !(press.target instanceof Element)) return;
    if (isSelecting(press) && content.isSelectable) {
      claimPress(press);
      void select(content, press, overlay);
      return;
    }
    const direction = directionOf(press.target);
    const isMove = direction !== none && (content.camera ? content.isSteerable : content.map.isPart);
    // All others may drag the panel, or open its menu.
    if (isMove) claimPress(press);
    const hold = content.takeHold();
    if (!hold) {
      if (isMove) content.map.move(direction);
      return;
    }
    if (isMove) void hold.moveIfPossible(direction);
    const onEnd = (how: string) => (how === 'released' ? hold.release() : hold.end());
    followPress(press, overlay, { onEnd, signal: hold.signal });
  };
  overlay.addEventListener('pointerdown', onPress, { signal });
}

async function select(content: PanelContent, press: PointerEvent, overlay: HTMLElement): Promise<void> {
  const { panel, camera, map, findPicture } = content;
  const gesture = beginGesture(panel);
  void content.hasRoom(zoomIn).then((hasRoom) => hasRoom || gesture.abort());
  const drawn = await drawSelection(press, overlay, gesture);
  if (!drawn) return;
  const { selection, remove } = drawn;
  const picture = findPicture();
  const part = picture && selectPart(selection, picture);
  if (!camera) map.zoomTo(selection, { width: overlay.clientWidth, height: overlay.clientHeight });
  else if (part) await zoomTo(panel, camera, part);
  remove();
}
