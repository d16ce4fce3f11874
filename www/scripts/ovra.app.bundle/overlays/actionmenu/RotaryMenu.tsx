import {
  Children,
  cloneElement,
  type FocusEvent,
  isValidElement,
  type PointerEvent,
  type ReactElement,
  type ReactNode,
  useRef,
  useState,
} from 'react';
import { findControl } from '../../common/gestures/watchGestures';
import { useAutoFocus } from '../../modals/useAutoFocus';
import { ActionMenuTypes } from '../../types/ActionMenu';
import type { ActionMenuItemProps } from './ActionMenuItem';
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
  type RotaryRing,
  slotOf,
  turnIntoSight,
} from './rotaryGeometry';

/** Pixels between the ring and the selected item. */
const SELECTION_DISPLAY_SPACING = 8;

type Item = ReactElement<ActionMenuItemProps>;

type Turn = { rotation: number; selectionKey: string | null; count: number };

const keyOf = (items: readonly Item[], index: number) => items[index]?.key ?? null;

const openRing = (ring: RotaryRing, items: readonly Item[]): Turn => ({
  rotation: getInitialRotation(ring, items.length),
  selectionKey: keyOf(items, 0),
  count: items.length,
});

/** The ring stays as it is while its selected item is there. */
function followItems(turn: Turn, ring: RotaryRing, items: readonly Item[]): Turn {
  const count = items.length;
  if (!items.some(({ key }) => key === turn.selectionKey)) return openRing(ring, items);
  return { ...turn, count, rotation: boundRotation(ring, count, turn.rotation) };
}

type RotaryMenuProps = {
  /** Pixels. It stays the same while the menu is open. */
  radius: number;
  /** `ActionMenuItem`s. */
  children: ReactNode;
};

/** A quarter ring of actions around the corner. A finger turns it, and selects what it touches there. */
export function RotaryMenu({ radius, children }: RotaryMenuProps) {
  const items = Children.toArray(children).filter(isValidElement<ActionMenuItemProps>);
  const ring = measureRing(radius);
  const [turn, setTurn] = useState(() => openRing(ring, items));
  if (turn.count !== items.length) setTurn(followItems(turn, ring, items));
  const { rotation, selectionKey } = turn;

  const menu = useRef<HTMLDivElement>(null);
  useAutoFocus(menu, true);

  const select = (index: number, newRotation: number) =>
    setTurn((last) => ({ ...last, rotation: newRotation, selectionKey: keyOf(items, index) }));
  const selectAt = (place: Place, newRotation: number) =>
    select(findItemAt(ring, items.length, newRotation, angleOf(place)), newRotation);
  const onPointerDown = (down: PointerEvent) => {
    const { currentTarget: element } = down;
    const from = placeFromCorner(element, down.nativeEvent);
    if (!isOnRing(radius, from)) return;
    // A press on an action runs that, and leaves the selection as it is.
    if (down.target instanceof Element && !findControl(down.target)) selectAt(from, rotation);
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
    const index = [...currentTarget.querySelectorAll('button')].indexOf(target);
    select(index, turnIntoSight(ring, index, rotation));
  };

  const selected = items.findIndex(({ key }) => key === selectionKey);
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
