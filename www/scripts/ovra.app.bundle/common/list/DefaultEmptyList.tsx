import styles from './DefaultEmptyList.module.css';

type DefaultEmptyListProps = {
  /** Untranslated, as the body. */
  header?: string;
  body?: string;
};

/** Says that a list has nothing to show. */
export const DefaultEmptyList = ({
  header = KZ.N_('No Available Items'),
  body = KZ.N_('There are no items available for the current selection.'),
}: DefaultEmptyListProps) => (
  <div className={styles.empty}>
    <b>{KZ._(header)}</b>
    <p>{KZ._(body)}</p>
  </div>
);
