import { handOf, isComposing } from '@brinmoor/presses';
import { type KeyboardEvent, type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { classNames } from '../../libs/classNames';
import { IconButton } from '../buttons/IconButton';
import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import { listenToTouchElsewhere, revertKeyboardScroll } from '../inputs/softKeyboard';
import textStyles from '../texts.module.css';
import styles from './FilterBox.module.css';

type FilterBoxProps = {
  text?: string;
  /** Hears every change, with the whole text as it was typed. */
  onChange?: (text: string) => void;
  className?: string;
};

/** A glyph in the style of the filter box. */
export const FilterBoxIcon = ({ icon }: { icon: string }) => <Icon icon={icon} className={styles.icon} />;

/** Where the user types a text that narrows a list. Its owner holds the text. */
export function FilterBox({ text = '', onChange, className }: FilterBoxProps) {
  const field = useRef<HTMLInputElement>(null);
  const [hasFocus, setHasFocus] = useState(false);

  // The soft keyboard covers half of the list.
  useEffect(() => (hasFocus ? listenToTouchElsewhere(() => field.current?.blur()) : undefined), [hasFocus]);
  useLayoutEffect(() => {
    const input = field.current;
    return () => input?.blur();
  }, []);

  const clear = ({ nativeEvent }: MouseEvent) => {
    onChange?.('');
    if (!handOf(nativeEvent)) field.current?.focus(); // a key was on the button, which is gone now
  };

  /** Uncovers what has been found, on a phone. A real keyboard covers nothing, and its user stays in the field. */
  const search = ({ key, currentTarget, nativeEvent }: KeyboardEvent<HTMLInputElement>) => {
    if (key !== 'Enter' || isComposing(nativeEvent)) return;
    if (matchMedia('(pointer: coarse)').matches) currentTarget.blur();
  };

  return (
    <div className={classNames(styles.box, className)} data-keeps-keyboard>
      <FilterBoxIcon icon={Icons.search} />
      <input
        ref={field}
        className={textStyles.aligned}
        type="text"
        dir="auto"
        autoCapitalize="off"
        autoComplete="off"
        autoCorrect="off"
        spellCheck={false}
        enterKeyHint="search"
        aria-label={KZ._('Filter')}
        placeholder={KZ._('Filter')}
        value={text}
        onChange={({ target }) => onChange?.(target.value)}
        onKeyDown={search}
        onFocus={() => setHasFocus(true)}
        onBlur={() => {
          setHasFocus(false);
          revertKeyboardScroll();
        }}
      />
      {text && (
        // biome-ignore lint/a11y: the mouse must not take the focus from the field
        <span onMouseDown={(event) => event.preventDefault()}>
          <IconButton label={KZ._('Clear filter')} onTap={clear}>
            <FilterBoxIcon icon={Icons.clear} />
          </IconButton>
        </span>
      )}
    </div>
  );
}
