import { classNames } from '../../libs/classNames';
import { Icon } from '../icons/Icon';
import { Button, type ButtonProps } from './Button';
import styles from './FloatingActionButton.module.css';
import solidStyles from './solid.module.css';

type FloatingActionButtonProps = Omit<ButtonProps, 'shape' | 'children'> & {
  /** One of the values of `Icons`. */
  icon: string;
  label: string;
};

/** The main action of a page, afloat over its lower right corner. */
export const FloatingActionButton = ({ icon, className, ...others }: FloatingActionButtonProps) => (
  <Button {...others} shape="circle" className={classNames(solidStyles.solid, styles.floating, className)}>
    <Icon icon={icon} />
  </Button>
);
