/*
 * Shows the stored picture of an event, or a placeholder while there is none, and loads a missing
 * one. The picture goes from loadThumbnail into the store and from there back here, so it outlasts
 * the row.
 */
import { useEffect, useRef } from 'react';
import ListSearchPageActions from '../../actions/ListSearchPageActions';
import { ThumbnailPlaceholder } from '../../common/thumbnail/ThumbnailPlaceholder';
import type { ListSearchEntry } from '../../libs/search/ListSearchEntry';
import { isSame, useStores } from '../../libs/useStores';
import ListSearchPageStore from '../../stores/ListSearchPageStore';
import styles from './ListSearchThumbnail.module.css';
import { loadThumbnail } from './loadThumbnail';

/** A picture from the middle of an event. */
export function ListSearchThumbnail({ item }: { item: ListSearchEntry }) {
  const place = useRef<HTMLSpanElement>(null);
  const thumbnail = useStores(() => ListSearchPageStore.getThumbnail(item), isSame);
  const isMissing = thumbnail === undefined;

  // Runs again when the item changes or its picture appears or goes. A failure changes neither, so
  // it is not tried again while the row stands. A new search empties the store, which starts a new
  // load.
  useEffect(() => {
    if (!isMissing || !place.current) return;
    const leaving = new AbortController();
    loadThumbnail(item, place.current, leaving.signal).then(
      (thumb) => thumb && ListSearchPageActions.setThumbnail({ item, thumb }),
      () => {}, // the placeholder stays
    );
    // Gives up the place of a row that has gone. A picture already on its way is still stored.
    return () => leaving.abort();
  }, [item, isMissing]);

  return (
    <span ref={place} className={styles.thumbnail}>
      {thumbnail ? <img src={thumbnail} alt="" decoding="sync" /> : <ThumbnailPlaceholder display hasVideo />}
    </span>
  );
}
