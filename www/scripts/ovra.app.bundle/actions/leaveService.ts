import type * as KZWEB2 from '../../api-v2';
import { endServiceLogin } from '../libs/endServiceLogin';
import { outdateCalls } from './outdatedCalls';

/** Ends all that goes on with a web service: the calls under way, and the log-in to the web service itself. */
export function leaveService(service: KZWEB2.Service): void {
  outdateCalls(service);
  endServiceLogin(service);
}
