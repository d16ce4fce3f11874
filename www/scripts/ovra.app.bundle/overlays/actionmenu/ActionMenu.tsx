/*
 * Lets the user open the actions of a panel group from a corner button, as a ring and from there
 * as a list. The state `shown` decides which of the three is drawn, and taps, swipes and
 * dismissals change it through `show`. An item draws nothing until the ring or the list clones it
 * with a type. Button and ring lie inside the corner element that reads the swipes, while the list
 * is a dialog beside it. When the actions vanish or the menu is hidden, the state falls back to
 * `UNUSED`.
 */
import {
  Children,
  cloneElement,
  isValidElement,
  type PointerEvent,
  type ReactNode,
  useRef,
  useState,
} from 'react';
import { Button } from '../../common/buttons/Button';
import { Transition } from '../../common/components/Transition';
import { Icons } from '../../common/icons/Icons';
import { rgbaForColorAndOpacity } from '../../common/utils/color';
import { GestureConstants } from '../../libs/GestureConstants';
import { markAbove } from '../../libs/markAbove';
import { UxConstants } from '../../libs/UxConstants';
import { useAutoFocus } from '../../modals/useAutoFocus';
import { useClosingFirst } from '../../modals/useClosingFirst';
import { type ActionMenuType, ActionMenuTypes } from '../../types/ActionMenu';
import styles from './ActionMenu.module.css';
import { ActionMenuItem, type ActionMenuItemProps } from './ActionMenuItem';
import { ActionMenuItemIcon } from './ActionMenuItemIcon';
import { followDrag } from './followDrag';
import { ListMenu } from './ListMenu';
import { RotaryMenu } from './RotaryMenu';
import { isAround, placeFromCorner } from './rotaryGeometry';
import { showAfterSwipe } from './showAfterSwipe';

/**
 * Made once outside the component, so that the ref is the same function on each render. React
 * would detach and attach a new one every time.
 */
const takeCorner = markAbove('data-corner-taken', (menu) => menu.parentElement);

/** Pixels. */
const ACTION_MENU_RADIUS = 200;

type ActionMenuProps = {
  display: boolean;
  /** Red, green and blue packed as 0xRRGGBB; the accent if there is none. */
  color?: number;
  /** `ActionMenuItem`s. */
  children?: ReactNode;
};

type Menu = {
  shown: ActionMenuType;
  /** Whether the button in the corner comes back to somebody who has used the menu, and so takes the focus. */
  wasOpen: boolean;
};

const UNUSED: Menu = { shown: ActionMenuTypes.none, wasOpen: false };

/**
 * The actions of a panel group, in the lower right corner of what the menu lies in: a button that opens a ring of them,
 * and from there a list.
 */
export function ActionMenu({ display, color, children }: ActionMenuProps) {
  // `toArray` drops null and booleans and gives each child a key, and the filter drops bare text,
  // which `cloneElement` could not take. So the length counts elements only.
  const items = Children.toArray(children).filter(isValidElement<ActionMenuItemProps>);
  const hasActions = display && items.length > 0;
  const [{ shown, wasOpen }, setMenu] = useState(UNUSED);
  // Setting state while rendering makes React render again at once, before the children. The
  // condition ends this after one round, since `UNUSED` no longer meets it. Actions that come back
  // later start with the button, which then leaves the focus where it is.
  if (!hasActions && (shown !== ActionMenuTypes.none || wasOpen)) setMenu(UNUSED);
  const show = (next: ActionMenuType) => setMenu({ shown: next, wasOpen: true });
  const close = () => show(ActionMenuTypes.none);
  useClosingFirst(shown === ActionMenuTypes.rotary, close);

  const onPointerDown = (down: PointerEvent) => {
    // Kept in a constant, since React clears `currentTarget` once the handler is done, and `onEnd`
    // runs later.
    const menu = down.currentTarget;
    const from = placeFromCorner(menu, down.nativeEvent);
    followDrag(down, {
      onEnd(up) {
        const to = placeFromCorner(menu, up);
        // Places count up and left from the corner, so the differences are positive for a way to
        // the right and down. A finger going from 40 to 100 pixels above the corner gives `along`
        // = -60.
        const [across, along] = [from.left - to.left, from.up - to.up];
        // Pixels per millisecond over the whole drag, from press to release. A tap that does not
        // move has speed 0.
        const speed = Math.hypot(across, along) / (up.timeStamp - down.timeStamp);
        // `shown` is what was on display at the press. A drag around the corner turns the ring, so
        // it must not also switch the menu.
        const isTurning = shown === ActionMenuTypes.rotary && isAround(from, to);
        if (speed < GestureConstants.swipeVelocity || isTurning) return;
        // Degrees with 0 to the right, 90 down, 180 to the left and -90 up: 60 pixels straight up
        // are atan2(-60, 0), so -90.
        const next = showAfterSwipe(shown, (Math.atan2(along, across) * 180) / Math.PI);
        // Without this check, a swipe that changes nothing would still set `wasOpen`, and the
        // corner button would take the focus from somebody who has opened nothing.
        if (next !== shown) show(next);
      },
    });
  };

  return (
    <>
      <div
        ref={hasActions ? takeCorner : undefined}
        className={styles.menu}
        style={color === undefined ? undefined : { color: rgbaForColorAndOpacity(color) }}
        hidden={!display}
        data-swiped // by which the page leaves its swipes alone
        onPointerDownCapture={onPointerDown}
        onTouchEnd={(event) => event.stopPropagation()} // the page would take it for a tap on the picture
      >
        <Transition leaveTime={UxConstants.animation.medium} className={styles.growing}>
          {hasActions && shown === ActionMenuTypes.none ? (
            <CornerButton takesFocus={wasOpen} onTap={() => show(ActionMenuTypes.rotary)} />
          ) : undefined}
        </Transition>
        <Transition leaveTime={UxConstants.animation.medium} className={styles.growing}>
          {hasActions && shown === ActionMenuTypes.rotary ? (
            <RotaryMenu radius={ACTION_MENU_RADIUS}>
              {items}
              <ActionMenuItem
                key="display-list-item"
                id="display-list"
                icon={<ActionMenuItemIcon icon={Icons.arrowUp} />}
                title={KZ._('Display List')}
                status={KZ._('Show all actions')}
                onTap={() => show(ActionMenuTypes.list)}
              />
              <ActionMenuItem
                key="dismiss-rotary-item"
                id="cancel"
                icon={<ActionMenuItemIcon icon={Icons.clear} />}
                title={KZ._('Dismiss Menu')}
                onTap={close}
              />
            </RotaryMenu>
          ) : undefined}
        </Transition>
      </div>
      {hasActions && shown === ActionMenuTypes.list && (
        <ListMenu onDismiss={close}>
          {items.map((item) => cloneElement(item, { type: ActionMenuTypes.list }))}
        </ListMenu>
      )}
    </>
  );
}

type CornerButtonProps = { takesFocus: boolean; onTap: () => void };

/**
 * Mounts when the menu returns to its closed state, which is when the focus has to move: the
 * control that had it leaves with the ring or the list.
 */
function CornerButton({ takesFocus, onTap }: CornerButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  useAutoFocus(button, takesFocus);
  return <Button ref={button} label={KZ._('Actions')} className={styles.corner} onTap={onTap} />;
}
