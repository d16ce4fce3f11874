import { useState } from 'react';
import type { ListOption } from '../../libs/ListTypes';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import UiStateStore from '../../stores/UiStateStore';
import { wordsOf } from '../../types/Wording';
import { TextButton } from '../buttons/TextButton';
import { SimpleMenu, type SimpleMenuProps } from '../components/menus/SimpleMenu';
import { SimpleMenuItem } from '../components/menus/SimpleMenuItem';
import styles from './ButtonMenu.module.css';

type ButtonMenuProps = Pick<SimpleMenuProps, 'position' | 'positionAutoAdjust'> & {
  /** The list whose selection the button shows. */
  id: string;
  options: readonly ListOption[];
  /** What the button says, translated; "{0}" stands for the chosen option. */
  text?: string;
  disabled?: boolean;
  /** Hears of another choice, not of the same one. */
  onSelect?: (key: string) => void;
  onShow?: () => void;
  onHide?: () => void;
};

/** A button that names what a list shows, with a menu of all that it can show. */
export function ButtonMenu({
  id,
  options,
  text = '{0}',
  disabled = false,
  position = 'top-right',
  positionAutoAdjust = true,
  onSelect,
  onShow,
  onHide,
}: ButtonMenuProps) {
  const stored = useStores(() => UiStateStore.getListSelection(id));
  const [isOpen, setOpen] = useState(false);
  const chosen = options.find(({ key }) => key === stored) ?? options[0];
  const label = formatString(text, [chosen ? wordsOf(chosen.display) : '']);
  const show = () => {
    setOpen(true);
    onShow?.();
  };
  const hide = () => {
    setOpen(false);
    onHide?.();
  };
  return (
    <span className={styles.menu}>
      <TextButton aria-haspopup="menu" aria-expanded={isOpen} disabled={disabled} onTap={show}>
        {label}
      </TextButton>
      {isOpen && (
        <span className={styles.corner}>
          <SimpleMenu
            position={position}
            positionAutoAdjust={positionAutoAdjust}
            label={label}
            onDismiss={hide}
          >
            {options.map(({ key, display }) => (
              <SimpleMenuItem
                key={key}
                isChosen={key === chosen?.key}
                onTap={() => {
                  hide();
                  // A list without a selection shows the first; one that isn't offered any more counts as another.
                  if (key !== (stored ?? chosen?.key)) onSelect?.(key);
                }}
              >
                {wordsOf(display)}
              </SimpleMenuItem>
            ))}
          </SimpleMenu>
        </span>
      )}
    </span>
  );
}
