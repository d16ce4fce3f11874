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

/** A soft keyboard takes from the room, but turns no page. */
type Measured = { room: Size; isUpright: boolean };

const UNMEASURED: Measured = { room: { width: 0, height: 0 }, isUpright: true };

const sizeOf = ({ clientWidth: width, clientHeight: height }: Element): Size => ({ width, height });

/** A page with a preview: above its content in portrait, at the left in landscape. */
export function PreviewPage({ preview, isPreviewShared, children, ...frame }: PreviewPageProps) {
  const container = useRef<HTMLDivElement>(null);
  const [{ room, isUpright }, setMeasured] = useState<Measured>(UNMEASURED);
  const isMeasured = room.width > 0 && room.height > 0;

  useLayoutEffect(() => {
    const element = container.current;
    const page = element?.closest('main');
    if (!element || !page) return;
    const measure = () => setMeasured({ room: sizeOf(element), isUpright: isPortrait(sizeOf(page)) });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <BasePage {...frame}>
      <div ref={container} className={styles.container} data-portrait={isUpright || undefined}>
        <div className={styles.preview}>
          {isMeasured && preview(getPreviewBounds(room, isUpright, isPreviewShared))}
        </div>
        <div className={styles.content}>
          <Scrollbars className={styles.scroller}>{children}</Scrollbars>
        </div>
      </div>
    </BasePage>
  );
}
