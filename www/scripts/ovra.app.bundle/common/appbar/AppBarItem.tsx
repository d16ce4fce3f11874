import type { MouseEvent } from 'react';
import { IconButton } from '../buttons/IconButton';
import { Icon } from '../icons/Icon';

type AppBarItemProps = {
  /** One of the values of `Icons`. */
  icon: string;
  /** The name that a screen reader says. */
  label: string;
  disabled?: boolean;
  onTap?: (event: MouseEvent) => void;
};

export const AppBarItem = ({ icon, ...button }: AppBarItemProps) => (
  <IconButton {...button}>
    <Icon icon={icon} />
  </IconButton>
);
