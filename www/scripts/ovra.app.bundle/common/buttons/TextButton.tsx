import { classNames } from '../../libs/classNames';
import { Button, type ButtonProps } from './Button';
import styles from './TextButton.module.css';

type TextButtonProps = Omit<ButtonProps, 'shape'>;

/** A button that is only its words. They are never cut, since the last one may tell it from the next button. */
export const TextButton = ({ className, ...others }: TextButtonProps) => (
  <Button {...others} shape="rectangle" className={classNames(styles.textButton, className)} />
);
