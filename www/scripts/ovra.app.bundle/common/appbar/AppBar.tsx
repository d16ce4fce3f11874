import type { ReactNode } from 'react';
import { FloatingActionButton } from '../buttons/FloatingActionButton';
import styles from './AppBar.module.css';

type PrimaryButton = {
  /** One of the values of `Icons`. */
  primaryIcon: string;
  /** The name that a screen reader says. */
  primaryLabel: string;
  primaryDisabled?: boolean;
  primaryPosition?: 'left' | 'center' | 'right';
  onPrimaryTap?: () => void;
};

type AppBarProps = { children?: ReactNode } & (PrimaryButton | { primaryIcon?: undefined });

/** The bar at the foot of a page where something is chosen: its items, and the button that settles the choice. */
export const AppBar = ({ children, ...primary }: AppBarProps) => (
  <div className={styles.bar} data-primary={primary.primaryIcon && (primary.primaryPosition ?? 'right')}>
    {children}
    {primary.primaryIcon !== undefined && (
      <FloatingActionButton
        className={styles.primary}
        icon={primary.primaryIcon}
        label={primary.primaryLabel}
        disabled={primary.primaryDisabled}
        onTap={primary.onPrimaryTap}
      />
    )}
  </div>
);
