/*
 * Renders a layer for messages; `data-error` is set only for an error, since React leaves out an
 * attribute that is undefined.
 */
import type { ReactNode } from 'react';
import styles from './PanelContents.module.css';

type StreamPanelContentProps = { content?: ReactNode; error?: boolean };

/** Lies over the video, which stays visible. */
export const StreamPanelContent = ({ content, error = false }: StreamPanelContentProps) => (
  <div className={styles.stream} data-error={error || undefined}>
    {content}
  </div>
);
