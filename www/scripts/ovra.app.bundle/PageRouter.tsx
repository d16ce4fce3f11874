import { useEffect, useRef, useState } from 'react';
import { ErrorBoundary } from './common/ErrorBoundary';
import { type PageType, PageTypes } from './libs/PageTypes';
import { useStores } from './libs/useStores';
import { enterPage } from './modals/focus';
import styles from './PageRouter.module.css';
import type { LoadedPage } from './pages/loadPage';
import { PageMap } from './pages/PageMap';
import { useLoadedPage } from './pages/useLoadedPage';
import ApplicationStore from './stores/ApplicationStore';

/** Shows the current page. The layouts page lies over the live page, whose video goes on beneath it. */
export function PageRouter() {
  const pageId = useStores(() => ApplicationStore.getCurrentPageInfo().pageId);
  const isChoosingLayout = pageId === PageTypes.layouts;
  const [hasLayouts, setHasLayouts] = useState(false); // once opened it stays, and keeps its state
  if (isChoosingLayout && !hasLayouts) setHasLayouts(true);

  if (!PageMap[pageId]) return null;
  return (
    <div className={styles.pages}>
      <div className={styles.layouts} hidden={!isChoosingLayout}>
        {hasLayouts && <RoutedPage pageId={PageTypes.layouts} isCurrent={isChoosingLayout} />}
      </div>
      <RoutedPage pageId={isChoosingLayout ? PageTypes.live : pageId} isCurrent={!isChoosingLayout} />
    </div>
  );
}

/** A page that fails takes neither the next page nor the menu along. */
function RoutedPage({ pageId, isCurrent }: { pageId: PageType; isCurrent: boolean }) {
  const frame = useRef<HTMLDivElement>(null);
  const page = useLoadedPage(pageId);
  // This runs after the page's own effects, in which a field may have asked for the focus.
  useEffect(
    () => (page && isCurrent ? enterPage(() => findTitle(frame.current)) : undefined),
    [page, isCurrent],
  );

  return (
    <div ref={frame} className={styles.page} inert={!isCurrent}>
      {page && (
        <ErrorBoundary key={page.pageId}>
          <PageContent page={page} />
        </ErrorBoundary>
      )}
    </div>
  );
}

/** Not the first field, which would bring up the keyboard unasked. A page without a title begins with its content. */
function findTitle(frame: HTMLElement | null): HTMLElement | undefined {
  const title = frame?.querySelector('h1') ?? frame?.querySelector('main') ?? undefined;
  if (title) title.tabIndex = -1;
  return title;
}

function PageContent({ page }: { page: LoadedPage }) {
  if ('failure' in page) throw page.failure;
  return <page.Component />;
}
