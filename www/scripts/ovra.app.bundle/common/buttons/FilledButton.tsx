import { classNames } from '../../libs/classNames';
import { Button, type ButtonProps } from './Button';
import styles from './FilledButton.module.css';
import solidStyles from './solid.module.css';

/** The one button that takes a page to its next step, as wide as the form above it. */
export const FilledButton = ({ className, ...others }: Omit<ButtonProps, 'shape'>) => (
  <Button {...others} shape="rectangle" className={classNames(solidStyles.solid, styles.filled, className)} />
);
