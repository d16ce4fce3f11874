import type * as KZWEB2 from '../../../api-v2';
import type { QueuedItem } from '../../utils/queue/SequenceQueueItem';
import * as ServiceInitItems from '../../utils/steps/ServiceInitItems';

/** Makes the step that chooses among the addresses of a web service: the best, the most likely, or anew. */
export type AddressStep = (service: KZWEB2.Service) => QueuedItem;

/** The whole way from the address of a web service to its list of recorders. */
export const createServiceSteps = (service: KZWEB2.Service, addressStep: AddressStep): QueuedItem[] =>
  [
    ServiceInitItems.determineProtocol,
    addressStep,
    ServiceInitItems.getVersion,
    ServiceInitItems.getAddresses,
    ServiceInitItems.getAuthType,
    ServiceInitItems.executeAuthLogin,
    ServiceInitItems.getResourceKey,
    ServiceInitItems.getFCMCapability,
    ServiceInitItems.getServers,
  ].map((createStep) => createStep(service));
