import { sum } from 'es-toolkit';
import {
  Children,
  isValidElement,
  type ReactNode,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { classNames } from '../libs/classNames';
import { countFittingItems } from './countFittingItems';
import styles from './ToolbarItems.module.css';
import { ToolbarItemsMenuButton } from './ToolbarItemsMenuButton';

/** Pixels: as wide as every item. */
const MENU_BUTTON_WIDTH = 48;

type ToolbarItemsProps = { children?: ReactNode; className?: string };

/** A group of tool bar items. The last ones go into the menu "More Items" when there is no room for all. */
export function ToolbarItems({ children, className }: ToolbarItemsProps) {
  const items = Children.toArray(children).filter(isValidElement);
  const group = useRef<HTMLDivElement>(null);
  /** How many items stay in the bar, and the width that all of them would take. */
  const [fit, setFit] = useState({ count: Number.POSITIVE_INFINITY, width: 0 });
  const isOverflowing = fit.count < items.length;

  const measure = () => {
    if (!group.current) return;
    const cells = [...group.current.children].slice(0, items.length);
    const widths = cells.map((cell) => cell.getBoundingClientRect().width);
    const fitting = countFittingItems(widths, group.current.clientWidth, MENU_BUTTON_WIDTH);
    // Where all fit, nothing may hold the group to their width when another one joins them.
    const count = fitting < items.length ? fitting : Number.POSITIVE_INFINITY;
    const width = sum(widths);
    if (count !== fit.count || width !== fit.width) setFit({ count, width });
  };
  const measureAgain = useEffectEvent(measure);
  const names = items.map(({ key }) => key).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: all are equally wide, and to measure lays out the whole page.
  useLayoutEffect(measure, [names]);
  useLayoutEffect(() => {
    if (!group.current) return;
    // At once, or items would lie over each other until the next frame.
    const observer = new ResizeObserver(() => flushSync(() => measureAgain()));
    observer.observe(group.current);
    return () => observer.disconnect();
  }, []);

  return (
    <div
      ref={group}
      className={classNames(styles.items, className)}
      style={isOverflowing ? { width: fit.width } : undefined}
    >
      {items.map((item, index) => (
        <div key={item.key} className={styles.item} data-left-out={index >= fit.count || undefined}>
          {item}
        </div>
      ))}
      {isOverflowing && <ToolbarItemsMenuButton>{items.slice(fit.count)}</ToolbarItemsMenuButton>}
    </div>
  );
}
