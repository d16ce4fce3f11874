import { formatString } from '../../libs/UiUtils';
import styles from './FilterCount.module.css';

/** Translated. "{0}" stands for the number of rows, and in the first text "{1}" for that without a filter. */
export type CountTexts = {
  filteredContent: string;
  totalContent: string;
  totalContentSingle: string;
};

type FilterCountProps = CountTexts & { displayed: number; total: number };

/** Says how many rows there are, and how many a filter hides. */
export const FilterCount = ({ displayed, total, ...texts }: FilterCountProps) => (
  <p className={styles.count}>{describeCount(displayed, total, texts)}</p>
);

function describeCount(displayed: number, total: number, texts: CountTexts): string {
  if (displayed !== total) return formatString(texts.filteredContent, [displayed, total]);
  return formatString(total === 1 ? texts.totalContentSingle : texts.totalContent, [total]);
}
