import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import HostDeviceStore from '../HostDeviceStore';
import PanelStore from '../PanelStore';

/**
 * With whom the user talks on a page, be it that they wait for the answer. Nothing that comes by itself may put somebody else there:
 * another door would hear what they say next.
 */
export function findTalkPartner(groupId: string): KZWEB2.AudioDevice | undefined {
  const device = PanelStore.getAudioOutput(groupId);
  return device && HostDeviceStore.getConversationEnd(device) > steadyNow() ? device : undefined;
}
