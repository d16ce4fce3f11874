import type * as KZWEB2 from '../../api-v2';
import { isCutOff } from '../stores/aggregators/Service';
import { lacksExternalLogin } from './steps/externalLogin';

/**
 * Whether a recorder can be asked now. After a pause it waits for the new log-in to its web service: a refusal would pass
 * for the end of its session. One that is cut off gets no log-in to wait for.
 */
export const isAskable = ({ service }: KZWEB2.Server): boolean =>
  !lacksExternalLogin(service) || isCutOff(service);
