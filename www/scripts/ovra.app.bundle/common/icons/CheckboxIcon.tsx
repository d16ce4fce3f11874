import { classNames } from '../../libs/classNames';
import styles from './CheckboxIcon.module.css';

type CheckboxIconProps = { selected?: boolean; className?: string };

/** The mark of something of which several can be chosen. Its tick is white on whatever it lies, video included. */
export const CheckboxIcon = ({ selected = false, className }: CheckboxIconProps) => (
  <svg viewBox="0 0 24 24" className={classNames(styles.box, className)} aria-hidden="true">
    {selected ? (
      <>
        <path d="M3 3h18v18H3z" className={styles.ticked} />
        <path d="M7 12.2l3.5 3.5L17.2 9" className={styles.tick} />
      </>
    ) : (
      <path d="M4 4h16v16H4z" />
    )}
  </svg>
);
