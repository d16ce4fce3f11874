import { type ReactNode, useId } from 'react';
import { Toggle } from '../inputs/Toggle';
import { PageSectionItem, type SectionRowProps } from './PageSectionItem';
import styles from './PageSectionToggleItem.module.css';

type PageSectionToggleItemProps = SectionRowProps & {
  active: boolean;
  /** Asks the page to flip its setting. */
  onToggle: () => void;
  /** A line that explains the switch. */
  children?: ReactNode;
};

/** A row with an on/off switch. A tap anywhere on the row is one on the switch. */
export function PageSectionToggleItem({
  name,
  active,
  onToggle,
  disabled,
  children,
  className,
}: PageSectionToggleItemProps) {
  const descriptionId = useId();
  const toggle = (
    <Toggle
      label={KZ._(name)}
      aria-describedby={children ? descriptionId : undefined}
      checked={active}
      disabled={disabled}
      onToggle={onToggle}
      className={styles.toggle}
    />
  );
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is in the row
    <label className={styles.item} data-disabled={disabled || undefined}>
      <PageSectionItem name={name} disabled={disabled} control={toggle} className={className}>
        {children && <span id={descriptionId}>{children}</span>}
      </PageSectionItem>
    </label>
  );
}
