/*
 * Puts nine components on screen that name one recorder, renames it through its web service, and
 * expects the new name in as many places. The components get their props only once, and what
 * follows goes through the stores alone. So one that takes the name without following a store
 * would keep the old one, and the second count would fall short.
 */
import { expect, test } from 'vitest';
import { render } from '../../../../../test/browser/render';
import { getDevice, getSensor, startSecurityDevices } from '../../../../../test/browser/securityDevices';
import * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import { AudioSelection } from '../../footer/AudioSelection';
import { AudioDeviceListItem } from '../../lists/audiodevices/AudioDeviceListItem';
import { SoftTriggerListItem } from '../../lists/softtriggers/SoftTriggerListItem';
import { SensorPlace } from '../../pages/details/SensorPlace';
import { GroupsListItemAudioDevice } from '../../pages/groups/GroupsListItemAudioDevice';
import { ServerDetailsToolbar } from '../../pages/servers/details/ServerDetailsToolbar';
import { LoginEditToolbar } from '../../pages/servers/login/LoginEditToolbar';
import { SecurityIntegrationsSectionItem } from '../../pages/settings/securityIntegrations/SecurityIntegrationsSectionItem';
import { ViewDetailsDialogItem } from '../../pages/views/ViewDetailsDialogItem';
import { AudioDevice } from '../../types/AudioDevice';

test('whatever names a recorder goes along when that is renamed', async () => {
  const { service, depot } = await startSecurityDevices();
  const microphone = new KZWEB2.AudioDevice(depot, '1', 'Intercom');
  const { container } = render(
    <>
      <ServerDetailsToolbar server={depot} />
      <LoginEditToolbar server={depot} />
      <SoftTriggerListItem softTrigger={new KZWEB2.Trigger(depot, '1', 'Siren')} />
      <AudioSelection audioDevice={microphone} />
      <AudioDeviceListItem audioDevice={new AudioDevice(microphone)} />
      <GroupsListItemAudioDevice audioDevice={new AudioDevice(microphone)} />
      <ViewDetailsDialogItem index={0} instance={microphone} />
      <SensorPlace sensor={getSensor('mainGateLock')} />
      <SecurityIntegrationsSectionItem device={getDevice('doors')} />
    </>,
  );
  // Splitting gives one piece more than there are occurrences: a text with the name in two places
  // falls into three pieces, which counts as 2.
  const countPlaces = (name: string) => container.textContent.split(name).length - 1;
  expect(countPlaces(depot.name)).toBe(9);
  // The id is that of `depot`, so this is the same recorder under another name, not a second one.
  // No component is handed the new object.
  ServiceActions.fetchServersSuccess(service, [new KZWEB2.Server(service, 'Old Mill', depot.id)]);
  await expect.poll(() => countPlaces('Old Mill')).toBe(9);
});
