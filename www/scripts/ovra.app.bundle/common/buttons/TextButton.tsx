import { classNames } from '../../libs/classNames';
import { Button, type ButtonProps } from './Button';
import styles from './TextButton.module.css';

type TextButtonProps = Omit<ButtonProps, 'shape'>;

/** A button that is only its words. */
export const TextButton = ({ className, ...others }: TextButtonProps) => (
  <Button {...others} shape="rectangle" className={classNames(styles.textButton, className)} />
);
