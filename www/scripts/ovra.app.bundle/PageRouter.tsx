import { useState } from 'react';
import { ErrorBoundary } from './common/ErrorBoundary';
import { type PageType, PageTypes } from './libs/PageTypes';
import { useStores } from './libs/useStores';
import styles from './PageRouter.module.css';
import type { LoadedPage } from './pages/loadPage';
import { PageMap } from './pages/PageMap';
import { useLoadedPage } from './pages/useLoadedPage';
import ApplicationStore from './stores/ApplicationStore';

/** Shows the current page. The layouts page lies over the live page, whose video goes on beneath it. */
export function PageRouter() {
  const pageId = useStores([ApplicationStore], () => ApplicationStore.getCurrentPageInfo().pageId);
  const isChoosingLayout = pageId === PageTypes.layouts;
  const [hasLayouts, setHasLayouts] = useState(false); // once opened it stays, and keeps its state
  if (isChoosingLayout && !hasLayouts) setHasLayouts(true);

  if (!PageMap[pageId]) return null;
  return (
    <div className={styles.pages}>
      <div className={styles.layouts} hidden={!isChoosingLayout}>
        {hasLayouts && <RoutedPage pageId={PageTypes.layouts} />}
      </div>
      <div className={styles.page} inert={isChoosingLayout}>
        <RoutedPage pageId={isChoosingLayout ? PageTypes.live : pageId} />
      </div>
    </div>
  );
}

/** A page that fails takes neither the next page nor the menu along. */
function RoutedPage({ pageId }: { pageId: PageType }) {
  const page = useLoadedPage(pageId);
  if (!page) return null;
  return (
    <ErrorBoundary key={page.pageId}>
      <PageContent page={page} />
    </ErrorBoundary>
  );
}

function PageContent({ page }: { page: LoadedPage }) {
  if ('failure' in page) throw page.failure;
  return <page.Component {...PageMap[page.pageId]?.props} />;
}
