import { cloneElement, type FocusEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { findControl } from '../../common/gestures/watchGestures';
import { useAutoFocus } from '../../modals/useAutoFocus';
import { ActionMenuTypes } from '../../types/ActionMenu';
import { followDrag } from './followDrag';
import styles from './RotaryMenu.module.css';
import { RotaryMenuBackground } from './RotaryMenuBackground';
import {
  angleForItemIndex,
  angleOf,
  boundRotation,
  findItemAt,
  getInitialRotation,
  isOnRing,
  MENU_ICON_SIDE,
  measureRing,
  type Place,
  placeFromCorner,
  placeItem,
  slotOf,
  turnIntoSight,
} from './rotaryGeometry';
import { useSteadyItems } from './useSteadyItems';

/** Pixels between the ring and the selected item. */
const SELECTION_DISPLAY_SPACING = 8;

type RotaryMenuProps = {
  /** Pixels. It stays the same while the menu is open. */
  radius: number;
  /** `ActionMenuItem`s. */
  children: ReactNode;
};

const indexOf = (menu: Element, button: Element) =>
  [...menu.querySelectorAll<Element>('button')].indexOf(button);

/** A quarter ring of actions around the corner. A finger turns it, and selects what it touches there. */
export function RotaryMenu({ radius, children }: RotaryMenuProps) {
  const items = useSteadyItems(children);
  const ring = measureRing(radius);
  const [{ rotation, selectionKey }, setTurn] = useState(() => ({
    rotation: getInitialRotation(ring, items.length),
    selectionKey: items[0]?.key,
  }));

  const menu = useRef<HTMLDivElement>(null);
  useAutoFocus(menu, true);

  const select = (index: number, newRotation: number) =>
    setTurn({ rotation: newRotation, selectionKey: items[index]?.key });
  const selectAt = (place: Place, newRotation: number) =>
    select(findItemAt(ring, items.length, newRotation, angleOf(place)), newRotation);
  const onPointerDown = (down: PointerEvent) => {
    const { currentTarget: element } = down;
    const from = placeFromCorner(element, down.nativeEvent);
    if (!isOnRing(radius, from)) return;
    // A press on an action runs that, and tells in words whom it concerns. The ring stays where it is.
    const pressed = down.target instanceof Element && findControl(down.target);
    if (pressed) select(indexOf(element, pressed), rotation);
    else selectAt(from, rotation);
    followDrag(down, {
      onMove(event) {
        const to = placeFromCorner(element, event);
        if (to.up <= 0 || to.left <= 0) return;
        selectAt(to, boundRotation(ring, items.length, rotation + angleOf(to) - angleOf(from)));
      },
    });
  };
  /** Whoever goes through the actions by keyboard sees each of them. */
  const onFocus = ({ target, currentTarget }: FocusEvent) => {
    if (!(target instanceof HTMLButtonElement) || !target.matches(':focus-visible')) return;
    const index = indexOf(currentTarget, target);
    select(index, turnIntoSight(ring, index, rotation));
  };

  const selected = items.findIndex(({ key, props }) => key === selectionKey && !props.disabled);
  const selectedItem = items[selected];
  const side = radius - MENU_ICON_SIDE - SELECTION_DISPLAY_SPACING;
  return (
    <div
      ref={menu}
      role="toolbar"
      aria-label={KZ._('Actions')}
      tabIndex={-1}
      className={styles.menu}
      style={{ width: radius, height: radius }}
      onPointerDownCapture={onPointerDown}
      onFocus={onFocus}
    >
      <RotaryMenuBackground
        radius={radius}
        itemAngle={slotOf(ring)}
        selectedAngle={selectedItem && angleForItemIndex(ring, selected, rotation)}
      />
      {selectedItem && (
        <div className={styles.selectionPlace} style={{ width: side, height: side }}>
          {cloneElement(selectedItem, { type: ActionMenuTypes.rotary, displaySelection: true })}
        </div>
      )}
      {/* Also those out of sight: a finger that has turned one away would be lost with it. */}
      {items.map((item, index) => (
        <div
          key={item.key}
          className={styles.place}
          style={placeItem(radius, angleForItemIndex(ring, index, rotation))}
        >
          {cloneElement(item, { type: ActionMenuTypes.rotary })}
        </div>
      ))}
    </div>
  );
}
