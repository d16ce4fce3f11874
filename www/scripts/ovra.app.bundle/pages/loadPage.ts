/*
 * Loads a page's component on demand and remembers it, so that getLoadedPage can hand it out later
 * without waiting.
 */
import type { ComponentType } from 'react';
import type { PageType } from '../libs/PageTypes';
import { PageMap } from './PageMap';

export type LoadedPage = { pageId: PageType } & ({ Component: ComponentType } | { failure: unknown });

const loadedPages = new Map<PageType, LoadedPage>();

export const getLoadedPage = (pageId: PageType): LoadedPage | undefined => loadedPages.get(pageId);

/** A failure is not kept, so that the next visit tries again. */
export async function loadPage(pageId: PageType): Promise<LoadedPage | undefined> {
  try {
    const Component = await PageMap[pageId]?.item();
    // When two loads of a page overlap, the first entry stays and both get it. A page that has no
    // component gives undefined.
    if (Component && !loadedPages.has(pageId)) loadedPages.set(pageId, { pageId, Component });
    return loadedPages.get(pageId);
  } catch (failure) {
    return { pageId, failure };
  }
}
