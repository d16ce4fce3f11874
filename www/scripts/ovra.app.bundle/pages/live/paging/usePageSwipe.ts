import { handOf } from '@brinmoor/presses';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import PanelActions from '../../../actions/PanelActions';
import { useSidewaysDrag } from '../../../common/gestures/useSidewaysDrag';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { PageTypes } from '../../../libs/PageTypes';
import { isLayerOpen } from '../../../modals/openLayers';
import ApplicationStore from '../../../stores/ApplicationStore';
import type { Camera } from '../../../types/Camera';
import { decideTurn, PageTurner } from './PageTurner';

/** What comes into sight beside the present page while that moves. */
type Neighbour = {
  /** Left or right. */
  side: -1 | 1;
  /** Once the page has turned, the neighbour is the one that goes, and these are the cameras of the other. */
  next?: readonly Camera[];
};

const LEFT: Neighbour = { side: -1 };
const RIGHT: Neighbour = { side: 1 };

type PageSwipeOptions = {
  isEnabled: boolean;
  /** Shows another page. Returns false where there is none. `onLeave` is called before the panels get its cameras. */
  onTurn: (isForward: boolean, onLeave: (next: readonly Camera[]) => void) => boolean;
};

/** Turns pages by finger, by mouse where there is no touch screen, and by the keys for that. */
export function usePageSwipe({ isEnabled, onTurn }: PageSwipeOptions) {
  const row = useRef<HTMLDivElement>(null);
  const turner = useRef<PageTurner>(undefined);
  const [neighbour, setNeighbour] = useState<Neighbour>();

  /** Without a neighbour, the page has come to rest. */
  const move = useEffectEvent((next?: Neighbour) => {
    if (!next !== !neighbour) PanelActions.setIsTraversing.defer(next !== undefined);
    setNeighbour(next);
  });
  useEffect(() => {
    if (!row.current) return;
    const created = new PageTurner(row.current, () => move());
    turner.current = created;
    return () => {
      created.destroy();
      PanelActions.setIsTraversing.defer(false); // or panels would take no taps, since this page never comes to rest
    };
  }, []);

  /** @param offset where the present page is, in pixels from its place */
  const turn = useEffectEvent((isForward: boolean, offset: number) => {
    const pages = turner.current;
    if (!pages) return;
    const { width } = pages; // before the panels change, as it would lay them out
    const hasTurned = onTurn(isForward, (next) => {
      // The page that goes takes its pictures along while they are still there.
      flushSync(() => move({ side: isForward ? -1 : 1, next }));
    });
    pages.settle(hasTurned ? offset + (isForward ? width : -width) : offset);
  });

  const onPointerDown = useSidewaysDrag((down) => {
    const pages = turner.current;
    const isMouseOfPhone = handOf(down) === 'mouse' && DeviceUtils.isDevice();
    if (!isEnabled || !pages || isMouseOfPhone) return;
    const start = pages.offset; // the finger may catch a page that glides
    return {
      onMove(distance) {
        const offset = start + distance;
        move(offset > 0 ? LEFT : RIGHT);
        pages.follow(offset);
      },
      onDrop(distance, speed) {
        const offset = start + distance;
        const end = decideTurn(offset, pages.width, speed);
        if (end) turn(end === 'forward', offset);
        else pages.settle(offset);
      },
      onCancel: () => pages.settle(pages.offset),
    };
  });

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
    window.addEventListener('keydown', (event) => onKey(event), listening);
    return () => listening.abort();
  }, []);

  return { onPointerDown, row, neighbour };
}
