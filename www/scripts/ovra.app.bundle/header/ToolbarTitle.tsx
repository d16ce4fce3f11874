import { classNames } from '../libs/classNames';
import styles from './ToolbarTitle.module.css';

export type ToolbarTitleProps = { content?: string; className?: string };

/** The title of the page, and of the document. */
export const ToolbarTitle = ({ content = '', className }: ToolbarTitleProps) => (
  <>
    <title>{content || KZ._('Mobile')}</title>
    <h1 className={classNames(styles.title, className)}>{content}</h1>
  </>
);
