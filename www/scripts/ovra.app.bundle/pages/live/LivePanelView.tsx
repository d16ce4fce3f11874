import { useStores } from '../../libs/useStores';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import { LivePanelGroup } from '../../panels/LivePanelGroup';
import PanelStore from '../../stores/PanelStore';
import type { LivePanelsProps } from './LivePanelsProps';
import styles from './LivePanelView.module.css';
import { PageLabel } from './paging/PageLabel';
import { PageOutline } from './paging/PageOutline';
import { PageStill } from './paging/PageStill';
import { useLivePages } from './paging/useLivePages';
import { usePageSwipe } from './paging/usePageSwipe';

/**
 * The live cameras, page by page. There is one panel group, which the finger moves. When the page turns, it is the page
 * that comes, and what goes are its still pictures: so the new streams open while the page still glides.
 */
export function LivePanelView(props: LivePanelsProps) {
  const { id, expandedPanel } = props;
  const isFixed = useStores(
    () => PanelStore.enableDnD() || PanelStore.getSelection(id, PanelSelectionTypes.search) !== undefined,
  );
  const pages = useLivePages(id);
  const { onPointerDown, row, neighbour } = usePageSwipe({
    isEnabled: expandedPanel === undefined && !isFixed,
    onTurn: pages.turn,
  });

  return (
    <div className={styles.view} onPointerDown={onPointerDown}>
      <div ref={row} className={styles.row}>
        {neighbour && (
          <div className={styles.neighbour} style={{ left: `${100 * neighbour.side}%` }} inert>
            {neighbour.next ? (
              // A key may turn a page that still glides: what goes then is another one.
              <PageStill key={neighbour.next[0]?.key} groupId={id} next={neighbour.next} />
            ) : (
              <PageOutline groupId={id} />
            )}
          </div>
        )}
        <LivePanelGroup {...props} />
      </div>
      {pages.page !== undefined && ( // a screen reader would say the page of each step of a tour
        <PageLabel page={pages.page} pageCount={pages.pageCount} isTurning={neighbour !== undefined} />
      )}
    </div>
  );
}
