import { useDrag } from '@use-gesture/react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import PanelActions from '../../../actions/PanelActions';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { PageTypes } from '../../../libs/PageTypes';
import { UxConstants } from '../../../libs/UxConstants';
import { isLayerOpen } from '../../../modals/openLayers';
import ApplicationStore from '../../../stores/ApplicationStore';
import type { Camera } from '../../../types/Camera';
import { decideTurn, PageTurner } from './PageTurner';

/** While one page goes and another comes: on which side the one that goes stands, and the cameras of the other. */
type Turn = { side: -1 | 1; next: readonly Camera[] };

type SwipeState = 'still' | 'moving' | Turn;

type PageSwipeOptions = {
  isEnabled: boolean;
  /** Shows another page. Returns false where there is none. `onLeave` is called before the panels get its cameras. */
  onTurn: (isForward: boolean, onLeave: (next: readonly Camera[]) => void) => boolean;
};

/** Pixels after which a drag is one across or along: the first pixel of a finger tells nothing. */
const { dragStartDistance } = UxConstants.gesture;
const AXIS_THRESHOLD = { touch: dragStartDistance, mouse: dragStartDistance, pen: dragStartDistance };

/** Turns pages by finger, by mouse where there is no touch screen, and by the keys for that. */
export function usePageSwipe({ isEnabled, onTurn }: PageSwipeOptions) {
  const row = useRef<HTMLDivElement>(null);
  const turner = useRef<PageTurner>(undefined);
  /** Whether a second finger has joined the first. The drag library loses count once a drag has ended. */
  const isJoined = useRef(false);
  const [state, setState] = useState<SwipeState>('still');

  const move = (next: SwipeState) => {
    if ((next === 'still') !== (state === 'still')) PanelActions.setIsTraversing.defer(next !== 'still');
    setState(next);
  };
  const rest = useEffectEvent(() => move('still'));
  useEffect(() => {
    if (!row.current) return;
    const created = new PageTurner(row.current, () => rest());
    turner.current = created;
    return () => {
      created.destroy();
      PanelActions.setIsTraversing.defer(false); // or panels would take no taps, since this page never comes to rest
    };
  }, []);

  /** @param offset where the present page is, in pixels from its place */
  const turn = (isForward: boolean, offset: number) => {
    const pages = turner.current;
    if (!pages) return;
    const { width } = pages; // before the panels change, as it would lay them out
    const hasTurned = onTurn(isForward, (next) => {
      // The page that goes takes its pictures along while they are still there.
      flushSync(() => move({ side: isForward ? -1 : 1, next }));
    });
    pages.settle(hasTurned ? offset + (isForward ? width : -width) : offset);
  };

  const bind = useDrag(
    ({
      first,
      last,
      canceled,
      cancel,
      offset: [offset],
      velocity: [speed],
      direction: [way],
      event,
      tap,
    }) => {
      const pages = turner.current;
      if (!pages || tap) return;
      const isMouse = event instanceof PointerEvent && event.pointerType === 'mouse';
      if (first && isMouse && DeviceUtils.isDevice()) return cancel();
      if (isJoined.current) cancel(); // two fingers turn no page
      if (!last) {
        if (first) {
          // A panel keeps its finger also when it goes, and nobody would hear how the swipe ends.
          if (event instanceof PointerEvent) row.current?.setPointerCapture(event.pointerId);
          move('moving');
        }
        return pages.follow(offset);
      }
      const end = canceled ? undefined : decideTurn(offset, pages.width, speed * way);
      if (end) turn(end === 'forward', offset);
      else pages.settle(offset);
    },
    {
      axis: 'x',
      axisThreshold: AXIS_THRESHOLD,
      enabled: isEnabled,
      filterTaps: true,
      from: () => [turner.current?.offset ?? 0, 0],
      pointer: { capture: false, keys: false },
    },
  );

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const isForward = event.key === 'PageDown';
    if (!isForward && event.key !== 'PageUp') return;
    const isCovered = isLayerOpen() || ApplicationStore.getCurrentPageInfo().pageId === PageTypes.layouts;
    if (!isEnabled || event.defaultPrevented || isCovered) return;
    event.preventDefault();
    if (!event.repeat) turn(isForward, 0); // each page opens its streams
  });
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const countFingers = ({ isPrimary }: PointerEvent) => {
      isJoined.current = !isPrimary;
    };
    window.addEventListener('pointerdown', countFingers, options);
    window.addEventListener('keydown', (event) => onKey(event), { signal: listening.signal });
    return () => listening.abort();
  }, []);

  return { bind, row, state };
}
