/*
 * Shows the stored option as a row with three choices and dispatches the one that is picked. It
 * keeps no state of its own, so several of these rows on one page agree.
 */
import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';
import { stateContainer } from '../../../stores/container';
import {
  getPreventSleepOption,
  PreventSleepOption,
  setPreventSleepOption,
} from '../../../stores/container/settings';
import { useContainer } from '../../../stores/container/useContainer';
import { canStayAwake } from './canStayAwake';

/** When the screen stays awake. */
export function PreventSleepSectionItem() {
  // Stays above the early return, because React needs the same hooks to run at each render.
  const option = useContainer(getPreventSleepOption);
  // ActivityTimeoutSectionItem places this row without asking first, so the row has to check for
  // itself.
  if (!canStayAwake()) return null;
  return (
    <PageSectionSelectItem
      name={KZ.N_('Prevent Sleep')}
      options={[
        { key: PreventSleepOption.sleep, display: KZ._('Never') },
        { key: PreventSleepOption.noSleepOnVideo, display: KZ._('When playing video') },
        { key: PreventSleepOption.noSleep, display: KZ._('Always') },
      ]}
      value={option}
      onChange={(chosen) => stateContainer.dispatch(setPreventSleepOption(chosen))}
    />
  );
}
