import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './HammerTapWrapper.module.css';
import { type GestureOptions, handleGestures } from './reportGesture';
import './watchGestures';

export type HammerTapWrapperProps = GestureOptions & { children: ReactNode };

/** Reports taps, holds and swipes on the first element of its content. A key that clicks there taps as well. */
export function HammerTapWrapper({ children, ...options }: HammerTapWrapperProps) {
  const wrapper = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => (wrapper.current ? handleGestures(wrapper.current, options) : undefined));
  return (
    <span
      ref={wrapper}
      className={styles.wrapper}
      data-held={options.onTapHold ? true : undefined}
      data-swiped={options.onSwipeLeft || options.onSwipeRight ? true : undefined}
    >
      {children}
    </span>
  );
}
