import type { ComponentProps } from 'react';
import { classNames } from '../../../libs/classNames';
import styles from './Footer.module.css';

/** The place of what stays in reach below the content of a page. */
export const Footer = ({ className, ...others }: ComponentProps<'footer'>) => (
  <footer {...others} className={classNames(styles.footer, className)} />
);
