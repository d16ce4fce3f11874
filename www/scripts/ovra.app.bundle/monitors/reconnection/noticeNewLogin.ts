import * as KZWEB2 from '../../../api-v2';
import { watchUse } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { answerAtOnce } from '../../libs/connection/answerOf';
import { serviceRequiresAuth } from '../../libs/connection/OvraUtils';

/**
 * Finds out whether a web service that wanted no log-in has got one of its own, and connects to it anew if so: nothing that is connected
 * can be used any more. It may also be a proxy that has refused a request.
 */
export async function noticeNewLogin(service: KZWEB2.Service): Promise<void> {
  const { none, unknown } = KZWEB2.serviceAuthTypes;
  const isStillInUse = watchUse(service);
  const asked = new KZWEB2.Service(service.url());
  asked.ignoreXss = true;
  await answerAtOnce<string>((callback) => asked.auth.getType(callback));
  if (!serviceRequiresAuth(asked) || service.auth.type !== none || !isStillInUse()) return;
  service.auth.type = unknown; // somebody else may have answered: it is asked again once it is found
  ServiceActions.disableService(service);
  ServiceActions.enableService.defer(service); // once all that was connected has ended
}
