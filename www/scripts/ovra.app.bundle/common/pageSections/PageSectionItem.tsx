import type { ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './PageSectionItem.module.css';

export type PageSectionItemProps = {
  /** Translated or not. */
  name: string;
  /** Stands under the name: a value, a description or both. */
  children?: ReactNode;
  disabled?: boolean;
  onTap?: () => void;
  className?: string;
};

/** A row on a page of settings. */
export function PageSectionItem({
  name,
  children,
  disabled = false,
  onTap,
  className,
}: PageSectionItemProps) {
  return (
    <div className={classNames(styles.item, className)} data-disabled={disabled || undefined}>
      {onTap ? (
        <button type="button" className={styles.name} disabled={disabled} onClick={() => onTap()}>
          {KZ._(name)}
        </button>
      ) : (
        <b className={styles.name}>{KZ._(name)}</b>
      )}
      <div>{children}</div>
    </div>
  );
}
