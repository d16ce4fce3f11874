import { type PointerEvent, useEffect, useRef } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { UxConstants } from '../libs/UxConstants';
import styles from './NavigationDrawerHoverTarget.module.css';

/** In a browser, a mouse that rests on the left edge of the window opens the drawer. */
export function NavigationDrawerHoverTarget() {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  if (!DeviceUtils.isBrowser()) return null;

  const cancel = () => clearTimeout(timer.current);
  const wait = ({ pointerType, buttons }: PointerEvent) => {
    cancel();
    // Neither a finger nor a mouse that drags something along means the menu.
    if (pointerType !== 'mouse' || buttons !== 0) return;
    timer.current = setTimeout(() => ApplicationActions.showNavigationDrawer(true), UxConstants.timeout.fast);
  };
  return <div className={styles.edge} onPointerEnter={wait} onPointerLeave={cancel} />;
}
