import type { AriaAttributes, MouseEvent, ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './DialogLine.module.css';
import { Row } from './Row';

export type DialogLineProps = AriaAttributes & {
  children?: ReactNode;
  disabled?: boolean;
  onTap?: (event: MouseEvent) => void;
  /** "radio" or "checkbox" where the line is one of several to choose from. */
  role?: string;
  className?: string;
};

/** A row of a list inside a dialog. */
export const DialogLine = ({ onTap, className, ...row }: DialogLineProps) => (
  <Row {...row} onClick={onTap} className={classNames(styles.line, className)} />
);
