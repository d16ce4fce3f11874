import { listPressed } from '@brinmoor/presses';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { claimPress, isFree } from '../../kit/pointer/claimPress';
import { directionOf } from './areas';
import { followWithin } from './followWithin';
import { takeHold } from './moving';
import type { PanelContent } from './PanelContent';
import { selectWithPointer } from './selectWithPointer';

const { none } = ptzDirections;

/** Whether presses select, and don't steer. */
export const isSelecting = ({ ctrlKey, altKey }: { ctrlKey: boolean; altKey: boolean }): boolean =>
  ctrlKey || altKey;

/** Lets presses on the overlay of a panel steer what it shows, or select a part of it. */
export function steerWithPointer(content: PanelContent, overlay: HTMLElement, signal?: AbortSignal): void {
  const onPress = (press: PointerEvent) => {
    if (!isFree(press) || !(press.target instanceof Element)) return;
    if (isSelecting(press) && content.isSelectable) {
      claimPress(press);
      void selectWithPointer(content, press, overlay);
      return;
    }
    const direction = directionOf(press.target);
    const isMove = direction !== none && (content.camera ? content.isSteerable : content.map.isPart);
    // All others may drag the panel, or open its menu.
    if (isMove) claimPress(press);
    const hold = takeHold(content);
    if (!hold) {
      if (isMove) content.map.move(direction);
      return;
    }
    if (isMove) void hold.moveIfPossible(direction);
    const onEnd = (how: string) => (how === 'released' ? hold.release() : hold.end());
    followWithin(press, overlay, { onEnd, signal: hold.signal });
  };
  overlay.addEventListener('pointerdown', onPress, { signal });
  // The first press of a page may be the one with which this has come.
  for (const press of listPressed())
    if (press instanceof PointerEvent && overlay.contains(press.target as Element)) onPress(press);
}
