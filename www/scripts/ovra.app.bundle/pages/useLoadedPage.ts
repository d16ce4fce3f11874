import { useEffect, useState } from 'react';
import type { PageType } from '../libs/PageTypes';
import { getLoadedPage, type LoadedPage, loadPage } from './loadPage';

/**
 * The page to draw: the one asked for or, for the moment that it takes to load, the one before. Not `Suspense`,
 * which holds back for 300 ms what follows its fallback.
 */
export function useLoadedPage(pageId: PageType): LoadedPage | undefined {
  const [shown, setShown] = useState<LoadedPage>();
  useEffect(() => {
    let isWanted = true;
    void loadPage(pageId).then((page) => isWanted && setShown(page));
    return () => {
      isWanted = false;
    };
  }, [pageId]);
  const page = getLoadedPage(pageId) ?? shown;
  if (page !== shown) setShown(page);
  return page;
}
