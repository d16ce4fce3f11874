import { useContext } from 'react';
import { IconButton } from '../buttons/IconButton';
import { ListIcon } from './ListIcon';
import { RowName } from './rows/RowName';

type RowButtonProps = {
  /** One of the values of `Icons`. */
  icon: string;
  /** Already translated. */
  label: string;
  onTap: () => void;
};

/** Something else that can be done with a row. A screen reader says of which one. */
export const RowButton = ({ icon, label, onTap }: RowButtonProps) => (
  <IconButton label={label} aria-describedby={useContext(RowName)} onTap={onTap}>
    <ListIcon icon={icon} />
  </IconButton>
);
