import { listPressed, swallowClick } from '@brinmoor/presses';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { publish } from '../../core/bus';
import { markedBy } from '../../items/markers';
import { claimPress, isFree } from '../../kit/pointer/claimPress';
import { directionOf } from './areas';
import { followWithin } from './followWithin';
import { takeHold } from './moving';
import type { PanelContent } from './PanelContent';
import { selectWithPointer } from './selectWithPointer';
import { moveMap, showsPart } from './steerMap';

const { none } = ptzDirections;

/** Whether presses select, and don't steer. */
export const isSelecting = ({ ctrlKey, altKey }: { ctrlKey: boolean; altKey: boolean }): boolean =>
  ctrlKey || altKey;

/** Lets presses on the overlay of a panel steer what it shows, or select a part of it. A selection may also begin on a pin. */
export function steerWithPointer(
  content: PanelContent,
  panel: HTMLElement,
  overlay: HTMLElement,
  signal?: AbortSignal,
): void {
  const onSelect = (press: PointerEvent) => {
    const { target } = press;
    const isOnPicture = target instanceof Element && (overlay.contains(target) || markedBy(target));
    if (!isOnPicture || !isFree(press) || !isSelecting(press) || !content.isSelectable) return;
    claimPress(press);
    swallowClick(); // it would switch a soft trigger
    publish('selectedPanel', content.panel);
    void selectWithPointer(content, press, overlay);
  };
  const onPress = (press: PointerEvent) => {
    if (!isFree(press) || !(press.target instanceof Element)) return;
    const direction = directionOf(press.target);
    const { camera, map, isSteerable } = content;
    const isMove = direction !== none && (camera ? isSteerable : map !== undefined && showsPart(map));
    // All others may drag the panel, or open its menu. They leave alone what a preset or somebody else has set in motion.
    if (!isMove) return;
    claimPress(press);
    const hold = takeHold(content);
    if (!hold) {
      moveMap(content, direction);
      return;
    }
    void hold.moveIfPossible(direction);
    const onEnd = (how: string) => (how === 'released' ? hold.release() : hold.end());
    followWithin(press, overlay, { onEnd, signal: hold.signal });
  };
  // It comes before the pins, which could be dragged.
  panel.addEventListener('pointerdown', onSelect, { capture: true, signal });
  overlay.addEventListener('pointerdown', onPress, { signal });
  // The first press of a page may be the one with which this has come.
  for (const press of listPressed()) {
    if (!(press instanceof PointerEvent) || !overlay.contains(press.target as Element)) continue;
    onSelect(press);
    onPress(press);
  }
}
