import { type ComponentType, useEffect, useState } from 'react';
import type { PageType } from './libs/PageTypes';
import { PageMap, type PageProps } from './PageMap';

export type LoadedPage = { pageId: PageType } & (
  | { Component: ComponentType<PageProps> }
  | { failure: unknown }
);

const loadedPages = new Map<PageType, LoadedPage>();

/** A failure is not kept, so that the next visit tries again. */
export async function loadPage(pageId: PageType): Promise<LoadedPage | undefined> {
  try {
    const Component = await PageMap[pageId]?.item();
    if (Component && !loadedPages.has(pageId)) loadedPages.set(pageId, { pageId, Component });
    return loadedPages.get(pageId);
  } catch (failure) {
    return { pageId, failure };
  }
}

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
  const page = loadedPages.get(pageId) ?? shown;
  if (page !== shown) setShown(page);
  return page;
}
