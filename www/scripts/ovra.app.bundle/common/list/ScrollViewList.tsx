import { sum } from 'es-toolkit';
import {
  type ReactNode,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useStores } from '../../libs/useStores';
import { wantsLessMotion } from '../../libs/wantsLessMotion';
import type { Camera } from '../../types/Camera';
import type { ListEntry } from './ListEntry';
import { ListId } from './ListId';
import { getSelection } from './listState';
import { listOpenRows } from './rows/listOpenRows';
import { Rows } from './rows/Rows';
import { listenToScrolling } from './rows/scrolling';
import { useListArea } from './rows/useListArea';
import styles from './ScrollViewList.module.css';
import { findRowsOnScreen, findRowsToLoad, getPictureHeight, LOAD_IN_ADVANCE_COUNT } from './scrollView';

/** A row of panels. Its height is that of the first camera's picture, as long as that can be seen whole. */
export type ScrollViewEntry = ListEntry<{ source: readonly { camera: Camera }[] }>;

type ScrollViewListProps = {
  id: string;
  items: readonly ScrollViewEntry[];
  /** Stands above the first row and scrolls with it. */
  header?: ReactNode;
  /** Stands in place of the rows when there are none. */
  noItems?: ReactNode;
  /** The least height of a row, in pixels. */
  rowHeight?: number;
  /** The place of a row to scroll to, for as long as the owner wants it there. */
  scrollIndex?: number;
  /** The way to that row has begun. */
  scrollComplete?: () => void;
  /** Hears at every scroll which rows are on the screen. */
  onScrollUpdateVisibleRows?: (onScreen: readonly number[]) => void;
  /** Hears which rows should be loaded, and which of them are on the screen. */
  onVisibleRowsChanged?: (toLoad: readonly number[], onScreen: readonly number[]) => void;
};

const MIN_ROW_HEIGHT = 40;

/** A longer way is no movement that anybody could follow. In screens. */
const LONGEST_GLIDE = 3;

/** A column of live panels. Only the rows to load are drawn, and its owner hears which these are. */
export function ScrollViewList({
  id,
  items,
  header,
  noItems,
  rowHeight,
  scrollIndex,
  scrollComplete,
  onScrollUpdateVisibleRows,
  onVisibleRowsChanged,
}: ScrollViewListProps) {
  const [list, body] = [useRef<HTMLDivElement>(null), useRef<HTMLDivElement>(null)];
  const area = useListArea(list, body);
  const { width, height } = useWindowSize();
  // No picture is higher than what is seen of the list at once.
  const room = area?.height || height;
  const view = useStores(() => getSelection(id));
  const rows = useMemo(() => listOpenRows(items, () => false), [items]);
  const heightOf = useCallback(
    ({ source }: ScrollViewEntry) => {
      const picture = getPictureHeight(source[0]?.camera, { width, height }, source.length);
      return Math.max(rowHeight || MIN_ROW_HEIGHT, Math.min(picture, room));
    },
    [rowHeight, width, height, room],
  );
  const heights = useMemo(() => items.map(heightOf), [items, heightOf]);
  // New records of the same rows are no news: an owner makes some whenever it takes a report.
  const arrangement = useMemo(
    () => items.map(({ key }, index) => `${key} ${heights[index]}`).join('\n'),
    [items, heights],
  );
  const layout = useMemo(
    // A row that only touches the lower edge is on the screen, too.
    () => ({ heightOf, margin: LOAD_IN_ADVANCE_COUNT, getViewHeight: () => window.innerHeight + 1 }),
    [heightOf],
  );

  const report = useEffectEvent(() => {
    if (!area) return;
    const offset = Math.max(0, area.scroller.scrollTop - area.top);
    const onScreen = findRowsOnScreen(heights, area.start - area.top, offset, height);
    onScrollUpdateVisibleRows?.(onScreen);
    if (onScreen.length > 0) onVisibleRowsChanged?.(findRowsToLoad(onScreen, heights.length), onScreen);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows, or another size, are worth a report as well
  useEffect(() => {
    if (!area) return;
    report();
    return listenToScrolling(area.scroller, () => report());
  }, [area, arrangement]);

  const isShown = useRef(false);
  const glide = useEffectEvent((index: number) => {
    if (!area || index < 0 || index >= heights.length) return;
    const { scroller, start } = area;
    // WebKit drops the fraction of a pixel, which would leave the row before it on the screen.
    const top = Math.ceil(start + sum(heights.slice(0, index)));
    const isFar = Math.abs(top - scroller.scrollTop) > LONGEST_GLIDE * height;
    const isSeen = isShown.current && !isFar && !wantsLessMotion();
    scroller.scrollTo({ left: 0, top, behavior: isSeen ? 'smooth' : 'instant' });
    scrollComplete?.();
  });
  // Before anything is seen, so that a list can open at a row.
  // biome-ignore lint/correctness/useExhaustiveDependencies: with other rows the wanted one lies elsewhere
  useLayoutEffect(() => {
    if (scrollIndex !== undefined) glide(scrollIndex);
    isShown.current = area !== undefined && heights.length > 0;
  }, [scrollIndex, area, arrangement]);

  return (
    <ListId value={id}>
      <div ref={list} className={styles.list}>
        {header}
        <div ref={body}>
          {items.length === 0
            ? noItems
            : area && <Rows listId={id} rows={rows} area={area} view={view} layout={layout} />}
        </div>
      </div>
    </ListId>
  );
}

/** Asks only after a change: each question lays out the page at once, and the list is drawn at every few rows. */
function useWindowSize() {
  const [size, setSize] = useState(readSize);
  useEffect(() => {
    const follow = () => setSize(readSize());
    window.addEventListener('resize', follow);
    return () => window.removeEventListener('resize', follow);
  }, []);
  return size;
}

const readSize = () => ({ width: window.innerWidth, height: window.innerHeight });
