import { useEffect, useState } from 'react';
import { formatString } from '../../libs/UiUtils';
import styles from './FilterCount.module.css';

/** Translated. "{0}" stands for the number of rows, and in the first text "{1}" for that without a filter. */
export type CountTexts = {
  filteredContent: string;
  totalContent: string;
  totalContentSingle: string;
};

type FilterCountProps = CountTexts & { displayed: number; total: number };

/** Milliseconds without a change, after which the user has stopped typing. */
const TYPING_PAUSE = 1000;

/** Says how many rows there are, and how many a filter hides. A screen reader says it when typing rests. */
export function FilterCount({ displayed, total, ...texts }: FilterCountProps) {
  const text = describeCount(displayed, total, texts);
  const [settled, setSettled] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [text]);
  return (
    <p className={styles.count} role="status" aria-busy={text !== settled} data-count>
      {/* What changes while it is busy may never be said, so the words are put in anew. */}
      <span key={settled}>{text}</span>
    </p>
  );
}

function describeCount(displayed: number, total: number, texts: CountTexts): string {
  if (displayed !== total) return formatString(texts.filteredContent, [displayed, total]);
  return formatString(total === 1 ? texts.totalContentSingle : texts.totalContent, [total]);
}
