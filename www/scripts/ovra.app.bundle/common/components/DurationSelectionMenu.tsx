import { classNames } from '../../libs/classNames';
import { durationText } from '../../libs/numberTexts';
import { SimpleMenu, type SimpleMenuProps } from './menus/SimpleMenu';
import { SimpleMenuItem } from './menus/SimpleMenuItem';

type DurationSelectionMenuProps = Pick<
  SimpleMenuProps,
  'position' | 'positionAutoAdjust' | 'onDismiss' | 'label' | 'className'
> & {
  /** In seconds. */
  durations?: readonly number[];
  /** Called with the seconds. The menu stays until its owner removes it. */
  onSelect?: (duration: number) => void;
  /** Adds a row for whatever else the user wants. */
  onCustomSelect?: () => void;
  /** The text of that row, translated or not. */
  customText?: string;
};

/** Offers some durations. */
export const DurationSelectionMenu = ({
  durations = [],
  onSelect,
  onCustomSelect,
  customText = KZ.N_('Custom'),
  className,
  ...menu
}: DurationSelectionMenuProps) => (
  <SimpleMenu {...menu} className={classNames('duration-menu', className)}>
    {durations.map((duration) => (
      <SimpleMenuItem key={duration} onTap={() => onSelect?.(duration)}>
        {durationText(duration)}
      </SimpleMenuItem>
    ))}
    {onCustomSelect && <SimpleMenuItem onTap={() => onCustomSelect()}>{KZ._(customText)}</SimpleMenuItem>}
  </SimpleMenu>
);
