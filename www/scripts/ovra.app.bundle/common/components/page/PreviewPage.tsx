import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Scrollbars } from '../Scrollbars';
import { BasePage, type BasePageProps } from './BasePage';
import styles from './PreviewPage.module.css';
import { getPreviewBounds, isPortrait, type Size } from './previewBounds';

type PreviewPageProps = BasePageProps & {
  /** Draws what stays in sight while the content scrolls, at most as large as the bounds. */
  preview: (bounds: Size) => ReactNode;
  /** Whether several cameras may share the preview. */
  isPreviewShared?: boolean;
};

/** A page with a preview: above its content in portrait, at the left in landscape. */
export function PreviewPage({ preview, isPreviewShared, children, ...frame }: PreviewPageProps) {
  const container = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  const isMeasured = size.width > 0 && size.height > 0;

  useLayoutEffect(() => {
    const element = container.current;
    if (!element) return;
    const measure = () => setSize({ width: element.clientWidth, height: element.clientHeight });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <BasePage {...frame}>
      <div ref={container} className={styles.container} data-portrait={isPortrait(size) || undefined}>
        <div className={styles.preview}>{isMeasured && preview(getPreviewBounds(size, isPreviewShared))}</div>
        <div className={styles.content}>
          <Scrollbars className={styles.scroller}>{children}</Scrollbars>
        </div>
      </div>
    </BasePage>
  );
}
