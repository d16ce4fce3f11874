import { classNames } from '../../libs/classNames';
import textStyles from '../texts.module.css';
import { Button, type ButtonProps } from './Button';
import styles from './TextButton.module.css';

type TextButtonProps = Omit<ButtonProps, 'shape'>;

/** A button that is only its words. */
export const TextButton = ({ className, ...others }: TextButtonProps) => (
  <Button
    {...others}
    shape="rectangle"
    className={classNames(textStyles.oneLine, styles.textButton, className)}
  />
);
