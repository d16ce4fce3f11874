import type { ReactNode } from 'react';
import styles from './PanelContents.module.css';

type SourcePanelContentProps = {
  content?: ReactNode;
  /** Whether the panel has a camera that is switched off. */
  disabled?: boolean;
  error?: boolean;
  /** Whether a picture is on its way, or would be here if there were any. */
  isExpected?: boolean;
  isScrollView?: boolean;
};

/** Stands in a panel in place of the video. White is a free place; a panel that has or awaits a camera is black. */
export const SourcePanelContent = ({
  content,
  disabled = false,
  error = false,
  isExpected = false,
  isScrollView = false,
}: SourcePanelContentProps) => (
  <div
    className={styles.source}
    data-black={disabled || error || isExpected || isScrollView || undefined}
    data-disabled={disabled || undefined}
    data-error={error || undefined}
  >
    {content}
  </div>
);
