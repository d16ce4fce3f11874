import { classNames } from '../../libs/classNames';
import { Button, type ButtonProps } from './Button';
import styles from './IconButton.module.css';

type IconButtonProps = Omit<ButtonProps, 'shape'> & {
  /** Without it there is nothing at all, not even the badge. */
  display?: boolean;
};

/** A round button that holds an icon. Give it a `label`. */
export function IconButton({ display = true, className, ...others }: IconButtonProps) {
  if (!display) return null;
  return <Button {...others} shape="circle" className={classNames(styles.iconButton, className)} />;
}
