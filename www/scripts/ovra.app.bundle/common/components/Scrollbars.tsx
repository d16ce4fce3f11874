import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './Scrollbars.module.css';
import { useScrollingByKeys } from './useScrollingByKeys';

type ScrollbarsProps = {
  children?: ReactNode;
  /** As high as its content, within the two limits. Otherwise it fills the nearest positioned element around it. */
  autoHeight?: boolean;
  /** In pixels. */
  autoHeightMin?: number;
  /** In pixels. */
  autoHeightMax?: number;
  /** Called once the area is laid out, and after each change of its size; in automatic height, also of its content's. */
  onUpdate?: () => void;
  className?: string;
};

/** An area that scrolls where its content doesn't fit. */
export function Scrollbars({
  children,
  autoHeight = false,
  autoHeightMin,
  autoHeightMax,
  onUpdate,
  className,
}: ScrollbarsProps) {
  const area = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const update = useEffectEvent(() => onUpdate?.());
  const isWatched = Boolean(onUpdate);
  const isTabStop = useScrollingByKeys(area, content);

  useLayoutEffect(() => {
    if (!isWatched) return;
    const observer = new ResizeObserver(() => update());
    for (const { current } of [area, content]) if (current) observer.observe(current);
    return () => observer.disconnect();
  }, [isWatched]);

  return (
    <div
      ref={area}
      className={classNames(styles.scrollbars, className)}
      tabIndex={isTabStop ? 0 : undefined}
      data-auto-height={autoHeight || undefined}
      style={autoHeight ? { minHeight: autoHeightMin, maxHeight: autoHeightMax } : undefined}
    >
      <div ref={content}>{children}</div>
    </div>
  );
}
