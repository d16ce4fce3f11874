import styles from './RowSummary.module.css';

/** What a row holds, for `lines`. It isn't cut, as names are: the last thing that it counts may be what is looked for. */
export const RowSummary = ({ children }: { children: string }) => (
  <span className={styles.summary}>{keepCountsWhole(children)}</span>
);

/** Lines break only behind commas. */
const keepCountsWhole = (text: string) => text.replace(/([^,]) /g, '$1\u00a0');
