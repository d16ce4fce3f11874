import { classNames } from '../../libs/classNames';
import styles from './BusySpinner.module.css';

type BusySpinnerProps = { className?: string };

/** A ring that turns while something is under way. Words beside it say what. */
export const BusySpinner = ({ className }: BusySpinnerProps) => (
  <div className={classNames(styles.spinner, className)} aria-hidden="true" />
);
