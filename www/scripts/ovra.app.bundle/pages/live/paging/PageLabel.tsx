/*
 * Shows the number of the page and lets it fade from view by a timer that starts when the turn has
 * ended.
 */
import { useEffect, useState } from 'react';
import { formatString } from '../../../libs/UiUtils';
import { UxConstants } from '../../../libs/UxConstants';
import styles from './pages.module.css';

type PageLabelProps = { page: number; pageCount: number; isTurning: boolean };

/** Says which page is shown, for a while after each turn. A single page needs no number. */
export function PageLabel({ page, pageCount, isTurning }: PageLabelProps) {
  const [isFresh, setIsFresh] = useState(true);
  // Set while drawing, so React draws again before anything is seen; the check of isFresh keeps
  // this from repeating endlessly.
  if (isTurning && !isFresh) setIsFresh(true);
  useEffect(() => {
    if (!isFresh || isTurning) return;
    const timer = setTimeout(() => setIsFresh(false), UxConstants.timeout.slow);
    return () => clearTimeout(timer);
  }, [isFresh, isTurning]);

  if (pageCount < 2) return null;
  return (
    <p className={styles.label} role="status" data-shown={isFresh || undefined}>
      {formatString(KZ._('{0} of {1}'), [page, pageCount])}
    </p>
  );
}
