import type { ReactNode } from 'react';
import { classNames } from '../../../libs/classNames';
import type { GestureHandler } from '../../gestures/GestureEvent';
import { HammerTapWrapper } from '../../gestures/HammerTapWrapper';
import { Row } from '../Row';
import styles from './SimpleMenuItem.module.css';

type SimpleMenuItemProps = {
  /** Without it the row only holds its content, which then is a button of its own. */
  onTap?: GestureHandler;
  showHover?: boolean;
  /** In a menu of which one row is chosen: whether it is this one. */
  isChosen?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A row of a pop-up menu. It closes nothing: that is for the owner of the menu. */
export const SimpleMenuItem = ({ onTap, isChosen, className, ...row }: SimpleMenuItemProps) => (
  <HammerTapWrapper onTap={onTap}>
    <Row
      {...row}
      role={isChosen === undefined ? 'menuitem' : 'menuitemradio'}
      aria-checked={isChosen}
      isButton={onTap !== undefined}
      className={classNames(styles.item, className)}
    />
  </HammerTapWrapper>
);
