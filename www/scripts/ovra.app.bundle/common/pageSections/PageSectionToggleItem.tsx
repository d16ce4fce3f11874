import type { ReactNode } from 'react';
import { Toggle } from '../inputs/Toggle';
import { PageSectionItem } from './PageSectionItem';

type PageSectionToggleItemProps = {
  /** Translated or not. */
  name: string;
  active: boolean;
  /** Asks the page to flip its setting. */
  onToggle: () => void;
  disabled?: boolean;
  /** A line that explains the switch. */
  children?: ReactNode;
  className?: string;
};

/** A row with an on/off switch. */
export function PageSectionToggleItem({
  name,
  active,
  onToggle,
  disabled,
  children,
  className,
}: PageSectionToggleItemProps) {
  return (
    <PageSectionItem name={name} disabled={disabled} className={className}>
      {children}
      <Toggle label={KZ._(name)} checked={active} disabled={disabled} onToggle={onToggle} />
    </PageSectionItem>
  );
}
