import type { ComponentProps } from 'react';
import { classNames } from '../../../libs/classNames';
import styles from './Header.module.css';

/** The place of a page's tool bar. */
export const Header = ({ className, ...others }: ComponentProps<'header'>) => (
  <header {...others} className={classNames(styles.header, className)} />
);
