import { AppBar } from '../../common/appbar/AppBar';
import { AppBarItem } from '../../common/appbar/AppBarItem';
import { Icons } from '../../common/icons/Icons';
import type { WorkingSelection } from './useWorkingSelection';

type SelectionBarProps = {
  selection: WorkingSelection;
  /** The subscription keys of the rows that the list shows now, be they disabled. */
  shown: readonly string[];
};

/** Settles what the user has ticked, or takes it back. */
export const SelectionBar = ({ selection, shown }: SelectionBarProps) => (
  <AppBar
    primaryIcon={Icons.checkmark}
    primaryLabel={KZ._('Apply')}
    primaryDisabled={!selection.isChanged}
    onPrimaryTap={selection.confirm}
  >
    <AppBarItem
      icon={Icons.restore}
      label={KZ._('Revert')}
      disabled={!selection.isChanged}
      onTap={selection.revert}
    />
    <AppBarItem
      icon={Icons.clearAll}
      label={KZ._('Clear')}
      disabled={!shown.some((key) => selection.ticked.has(key))}
      onTap={() => selection.untick(shown)}
    />
  </AppBar>
);
