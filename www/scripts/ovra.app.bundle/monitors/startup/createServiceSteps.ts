import type * as KZWEB2 from '../../../api-v2';
import type { QueuedItem } from '../../utils/queue/SequenceQueueItem';
import * as ServiceInitItems from '../../utils/steps/ServiceInitItems';

/** The whole way from a web service that was found to its list of recorders. */
export const createServiceSteps = (service: KZWEB2.Service): QueuedItem[] =>
  [
    ServiceInitItems.getAddresses,
    ServiceInitItems.getAuthType,
    ServiceInitItems.executeAuthLogin,
    ServiceInitItems.getResourceKey,
    ServiceInitItems.getFCMCapability,
    ServiceInitItems.getServers,
  ].map((createStep) => createStep(service));
