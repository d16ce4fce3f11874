import { Button } from '../../common/buttons/Button';
import type { Edge } from './edges';
import styles from './OverflowButton.module.css';
import { OverflowIcon } from './OverflowIcon';

type OverflowButtonProps = { edge: Edge; isMenuOpen: boolean; onTap: () => void };

/** Opens and closes the menu of the items for which the bar has no room. */
export const OverflowButton = ({ edge, isMenuOpen, onTap }: OverflowButtonProps) => (
  <Button label={KZ._('More Items')} aria-expanded={isMenuOpen} className={styles.button} onTap={onTap}>
    <OverflowIcon edge={edge} isMenuOpen={isMenuOpen} />
  </Button>
);
