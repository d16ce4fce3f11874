/*
 * Shows the switch for the timeout, the row with its duration and the row about sleep. The
 * duration and the switch state live in SettingsStore, while the component itself keeps just
 * whether the dialog is open. Two ways lead to that dialog: a tap on the duration, and switching
 * on while the duration is 0.
 */
import { useState } from 'react';
import SettingsActions from '../../../actions/SettingsActions';
import { PageSection } from '../../../common/pageSections/PageSection';
import { PageSectionEditableItem } from '../../../common/pageSections/PageSectionEditableItem';
import { formatString } from '../../../libs/UiUtils';
import { useStores } from '../../../libs/useStores';
import SettingsStore from '../../../stores/SettingsStore';
import { SettingSwitch } from '../SettingSwitch';
import { ActivityTimeoutDialog } from './ActivityTimeoutDialog';
import { PreventSleepSectionItem } from './PreventSleepSectionItem';

/** When live video stops that nobody seems to watch. */
export function ActivityTimeoutSectionItem() {
  const minutes = useStores(SettingsStore.getInactivityTimeout);
  const [isEditing, setIsEditing] = useState(false);
  // The singular is a text of its own, so 0 and 2 both take the plural: "0 Minutes", "2 Minutes".
  const text = minutes === 1 ? KZ._('1 Minute') : formatString(KZ._('{0} Minutes'), [minutes]);

  /** Without a duration the timeout would do nothing, so the user is asked for one at once. */
  const switchTimeout = (isOn: boolean) => {
    // The setting is stored even when the dialog opens, so the timeout is already on while the
    // user is being asked.
    if (isOn && minutes <= 0) setIsEditing(true);
    SettingsActions.setInactivityTimeoutEnabled(isOn);
  };
  return (
    <PageSection header={KZ.N_('Inactivity Timeout')}>
      <SettingSwitch
        name={KZ.N_('Disconnect Live Streams')}
        description={KZ.N_('Disconnect live streams after the inactivity duration has elapsed.')}
        setting={{ get: SettingsStore.getInactivityTimeoutEnabled, set: switchTimeout }}
      />
      <PageSectionEditableItem name={KZ.N_('Disconnect Time')} value={text} onTap={() => setIsEditing(true)}>
        {text}
      </PageSectionEditableItem>
      {isEditing && <ActivityTimeoutDialog minutes={minutes} onClose={() => setIsEditing(false)} />}
      <PreventSleepSectionItem />
    </PageSection>
  );
}
