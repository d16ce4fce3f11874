import { useEffect, useLayoutEffect, useRef } from 'react';
import { classNames } from '../libs/classNames';
import { findTitleShift } from './findTitleShift';
import styles from './ToolbarTitle.module.css';

export type ToolbarTitleProps = { content?: string; className?: string };

/** The title of the page, in the middle of the bar where there is room. It is the title of the document as well. */
export function ToolbarTitle({ content = '', className }: ToolbarTitleProps) {
  const place = useRef<HTMLDivElement>(null);
  // After every drawing, since the bar that was drawn last names the document.
  useEffect(() => {
    document.title = content || KZ._('Mobile');
  });
  useLayoutEffect(() => centre(place.current));
  useLayoutEffect(() => {
    if (!place.current) return;
    const observer = new ResizeObserver(([entry]) => centre(entry?.target));
    observer.observe(place.current);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={place} className={styles.place}>
      <h1 className={classNames(styles.title, className)}>{content}</h1>
    </div>
  );
}

function centre(place: Element | null | undefined) {
  const title = place?.firstElementChild;
  const bar = place?.parentElement;
  if (!(title instanceof HTMLElement) || !place || !bar) return;
  const shift = findTitleShift(bar.getBoundingClientRect(), place.getBoundingClientRect(), title.offsetWidth);
  title.style.left = `${shift}px`;
}
