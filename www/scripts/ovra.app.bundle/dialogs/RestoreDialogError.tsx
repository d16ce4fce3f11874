import { useEffect, useRef } from 'react';
import styles from './RestoreDialog.module.css';

/** Says why a backup was not restored; an empty line until then. */
export function RestoreDialogError({ content }: { content: string }) {
  const line = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    // A long address, or the keyboard, may have pushed it out of sight.
    if (content) line.current?.scrollIntoView({ block: 'nearest' });
  }, [content]);
  return (
    <p ref={line} role="alert" className={styles.error}>
      {content}
    </p>
  );
}
