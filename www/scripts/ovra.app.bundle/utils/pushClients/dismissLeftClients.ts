import * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import { dismissPushClient } from '../../actions/pushClients';
import { findWebService } from '../../libs/connection/findWebService';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import type { LeftClient } from '../../stores/pushNotifications/knownClients';
import { AddressType } from '../../types/AddressType';
import { untilInstallationKnown } from '../installation';

/** Ends what web services go on notifying that were out of reach when the user left them, as far as they can be reached now. */
export async function dismissLeftClients(): Promise<void> {
  if (await untilInstallationKnown())
    await Promise.all(PushNotificationsStore.getForsakenClients().map(dismiss));
}

async function dismiss(left: LeftClient): Promise<void> {
  const { address, id, identity } = left;
  const [first = [], ...others] = [address, ...(identity?.waysIn ?? [])].map((way) => [
    { address: way, type: AddressType.external },
  ]);
  const found = await findWebService({ first, others, known: identity });
  // Another site may know another device by this id.
  if (found.state !== 'found' || found.doubtful) return;
  if (!PushNotificationsStore.getForsakenClients().includes(left)) return; // the user has come back to it meanwhile
  const service = new KZWEB2.Service(address);
  service.ignoreXss = true;
  service.setUrl(found.address);
  const status = await dismissPushClient({ service, id });
  if (isRefusal(status)) PushNotificationsActions.identifyClient({ service, id });
}
