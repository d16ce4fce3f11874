/*
 * Draws the two tabs and reports a change of tab; the picker decides which one is selected.
 */
import { type KeyboardEvent, useRef } from 'react';
import { Button } from '../../buttons/Button';
import { Icon } from '../../icons/Icon';
import { Icons } from '../../icons/Icons';
import { PickerIcon } from './PickerIcon';
import styles from './PickerTabs.module.css';
import type { PickerTab } from './pickerState';

type PickerTabsProps = { selectedTab: PickerTab; onTabChanged: (tab: PickerTab) => void };

/** Leads from the calendar to the number pad and back. */
export function PickerTabs({ selectedTab, onTabChanged }: PickerTabsProps) {
  const other = selectedTab === 'date' ? 'time' : 'date';
  const otherButton = useRef<HTMLButtonElement>(null);

  // With two tabs, either arrow leads to the other one, whatever the direction of writing.
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key !== 'ArrowLeft' && key !== 'ArrowRight') return;
    // The ref belongs to the tab that is not selected. After the change it moves to the tab just
    // left, so the focus is set first.
    otherButton.current?.focus();
    onTabChanged(other);
  };
  const propsOf = (tab: PickerTab) => ({
    className: styles.tab,
    role: 'tab',
    'aria-selected': tab === selectedTab,
    ref: tab === other ? otherButton : undefined,
    // A tap on the selected tab reports nothing, so the entry stays as it is.
    onTap: () => tab === other && onTabChanged(tab),
  });

  return (
    <div className={styles.tabs} role="tablist" onKeyDown={onKeyDown}>
      <Button {...propsOf('date')} label={KZ._('Date')}>
        <PickerIcon shape="calendar" />
      </Button>
      <Button {...propsOf('time')} label={KZ._('Time')}>
        <Icon icon={Icons.clock} />
      </Button>
    </div>
  );
}
