import { useEffect } from 'react';
import textStyles from '../common/texts.module.css';
import { classNames } from '../libs/classNames';
import styles from './ToolbarTitle.module.css';

type ToolbarTitleProps = { content?: string; className?: string };

/** The title of the page, in the middle of what the items leave of the bar. It is the title of the document as well. */
export function ToolbarTitle({ content = '', className }: ToolbarTitleProps) {
  // After every drawing, since the bar that was drawn last names the document.
  useEffect(() => {
    document.title = content || KZ._('Mobile');
  });
  return (
    <div className={classNames(textStyles.oneLine, styles.title, className)}>
      {content && <h1>{content}</h1>}
    </div>
  );
}
