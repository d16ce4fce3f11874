import { handOf } from '@brinmoor/presses';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { classNames } from '../../libs/classNames';
import { UxConstants } from '../../libs/UxConstants';
import { HammerTapWrapper } from '../gestures/HammerTapWrapper';
import { useSidewaysDrag } from '../gestures/useSidewaysDrag';
import { limitSwipe, type SwipeDirection } from './limitSwipe';
import styles from './SwipeHorizontal.module.css';

export type SwipeHorizontalProps = {
  children: ReactNode;
  /** Where the content can be thrown. */
  direction?: readonly SwipeDirection[];
  /** A release this far out dismisses the content, in pixels. */
  swipeThreshold?: number;
  /** The content has slid out: time to remove it. Without this it does not move. */
  onThreshold?: () => void;
  className?: string;
};

/**
 * Content that can be thrown off the screen sideways. Only the distance decides, never the speed. A mouse throws nothing,
 * since it marks the text: the content has a button that does the same. Attributes such as `data-selected` go to its root,
 * for style sheets.
 */
export function SwipeHorizontal({
  children,
  direction = ['left'],
  swipeThreshold = UxConstants.gesture.swipeDismissLength,
  onThreshold,
  className,
  ...styleStates
}: SwipeHorizontalProps) {
  const [swipeDistance, setSwipeDistance] = useState(0);
  const [inTransition, setInTransition] = useState(false);

  const onPointerDown = useSidewaysDrag((down) => {
    if (!onThreshold || inTransition || handOf(down) === 'mouse') return;
    return {
      onMove: (distance) => setSwipeDistance(limitSwipe(distance, direction)),
      onDrop(distance) {
        const isOut = Math.abs(limitSwipe(distance, direction)) >= swipeThreshold;
        if (isOut) setInTransition(true);
        else setSwipeDistance(0);
      },
      onCancel: () => setSwipeDistance(0),
    };
  });

  const finish = useEffectEvent(() => {
    onThreshold?.();
    setInTransition(false);
    setSwipeDistance(0);
  });
  useEffect(() => {
    if (!inTransition) return;
    const timer = setTimeout(() => finish(), UxConstants.animation.slow);
    return () => clearTimeout(timer);
  }, [inTransition]);

  const way = swipeDistance < 0 ? 'left' : 'right';
  return (
    <HammerTapWrapper onSwipeLeft={keep} onSwipeRight={keep} swipeVelocity={0}>
      <div
        {...styleStates}
        className={classNames(styles.card, className)}
        onPointerDown={(event) => event.stopPropagation()}
      >
        <div className={styles.slide} data-out={inTransition ? way : undefined} onPointerDown={onPointerDown}>
          <div style={{ transform: swipeDistance ? `translateX(${swipeDistance}px)` : undefined }}>
            {children}
          </div>
        </div>
      </div>
    </HammerTapWrapper>
  );
}

/** A swipe on the card means the card, not what lies around it. */
const keep = () => {};
