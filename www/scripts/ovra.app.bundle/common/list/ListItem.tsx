import { type MouseEvent, type ReactNode, type Ref, useContext, useId } from 'react';
import { classNames } from '../../libs/classNames';
import { showPress } from '../buttons/showPress';
import type { useHold } from '../gestures/useHold';
import textStyles from '../texts.module.css';
import styles from './ListItem.module.css';
import { RowName } from './rows/RowName';

export type ListItemProps = {
  /** The first one is the name, which is the row's button. */
  lines: readonly ReactNode[];
  /** What a screen reader calls the button, where the first line alone doesn't say it. */
  label?: string;
  left?: ReactNode;
  right?: ReactNode;
  /** Buttons that are words. They stand at the right, or below the lines where the row is too narrow for both. */
  actions?: ReactNode;
  selected?: boolean;
  /** Greys the row, which ignores taps. */
  disabled?: boolean;
  /** Looks like `disabled`, but taps are reported. */
  dimmed?: boolean;
  onTap?: (event: MouseEvent) => void;
  /** For a row that acts while it is held, in place of `onTap`: what `useHold` gives. */
  holdProps?: ReturnType<typeof useHold>['holdProps'];
  /** For a row that opens and closes what lies below it. */
  isExpanded?: boolean;
  /** For a row that switches something on and off. */
  isOn?: boolean;
  className?: string;
  /** The id of what the button is described by, beside the lines: a state at the end of the row. */
  describedBy?: string;
  /** The row's button. */
  ref?: Ref<HTMLButtonElement>;
};

/**
 * The usual row: some lines of text, and what stands before and after them. The area of the name covers the row, but for
 * what can be operated by itself.
 */
export function ListItem({
  lines: [name, ...others],
  label,
  left,
  right,
  actions,
  selected = false,
  disabled = false,
  dimmed = false,
  onTap,
  holdProps,
  isExpanded,
  isOn,
  className,
  describedBy,
  ref,
}: ListItemProps) {
  const isButton = onTap !== undefined || holdProps !== undefined;
  const detailsId = useId();
  const descriptions = [others.length > 0 && detailsId, describedBy].filter(Boolean);
  const nameProps = {
    id: useContext(RowName),
    className: classNames(textStyles.oneLine, styles.name),
    'aria-current': (selected && isOn === undefined) || undefined, // what is on is already said to be pressed
  };
  return (
    <div
      className={classNames(styles.item, className)}
      data-selected={selected || undefined}
      data-dimmed={disabled || dimmed || undefined}
      data-lines={others.length + 1}
      data-tappable={isButton || undefined}
      data-acts={actions !== undefined || undefined}
    >
      <div className={styles.start}>
        {left && <div className={styles.side}>{left}</div>}
        <div className={styles.lines}>
          {isButton ? (
            <button
              {...nameProps}
              ref={ref}
              type="button"
              data-row-name
              data-no-hover
              aria-label={typeof name === 'string' && !name.trim() ? KZ._('Without a name') : label}
              aria-describedby={descriptions.join(' ') || undefined}
              aria-disabled={disabled || undefined}
              aria-expanded={isExpanded}
              aria-pressed={isOn}
              onPointerDown={disabled ? undefined : showPress}
              onClick={(event) => !disabled && onTap?.(event)}
              {...holdProps}
            >
              {name}
            </button>
          ) : (
            <div {...nameProps}>{name}</div>
          )}
          {others.length > 0 && (
            <div id={detailsId}>
              {others.map((line, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing but its place.
                <div key={index} className={classNames(textStyles.oneLine, styles.detail)}>
                  {line}
                </div>
              ))}
            </div>
          )}
        </div>
      </div>
      {right && <div className={styles.side}>{right}</div>}
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}
