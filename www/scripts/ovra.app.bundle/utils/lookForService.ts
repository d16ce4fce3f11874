import { noop } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { watchUse } from '../actions/outdatedCalls';
import { noteProof } from '../actions/proofs';
import ServiceActions from '../actions/ServiceActions';
import { findWebService, type SearchFailure } from '../libs/connection/findWebService';
import { Logger } from '../libs/Logger';
import { isCutOff } from '../stores/aggregators/Service';
import ServiceStore from '../stores/ServiceStore';
import { followNumbers } from './followNumbers';
import { alertAbout } from './steps/createInitStep';

const logger = Logger.getLogger('ServiceActions');

/**
 * Untranslated. Its address may have been given to somebody else, but its recorders may also have been replaced, or it wants a
 * log-in of its own by now, and lists them no more.
 */
export const FOREIGN_SERVICE = KZ.N_(
  'This may be another web service than yours. If it is the right one, enter its address again.',
);

/** Such a name leads to nobody, in any network. */
const NOWHERE = 'https://nowhere.invalid/';

const NO_ANSWER = KZ.N_(
  'Unable to connect to the web service. It may be out of reach, or this device may not trust its certificate.',
);

/**
 * Untranslated. A web view doesn't tell a certificate that it has refused from silence, and HTTPS is asked everywhere. One's own web
 * service that has just restarted is `unproven` until it lists its recorders, which is no reason for an alert.
 */
const ALERTS: Readonly<Record<Exclude<SearchFailure, 'unproven'>, string>> = {
  silent: NO_ANSWER,
  foreign: FOREIGN_SERVICE,
  unsupported: KZ.N_('Unable to connect to an unsupported web service version.'),
};

/**
 * Looks for one of the user's web services wherever it may be, and has it used where it answers: no log-in leaves before that.
 * Gives whether it was found.
 *
 * @param signal aborted when the outcome says nothing any more, as after a pause
 * @param prepare called before the stores hear that it was found
 */
export async function lookForService(
  service: KZWEB2.Service,
  signal?: AbortSignal,
  prepare: () => void = noop,
): Promise<boolean> {
  const isStillInUse = watchUse(service);
  const failureBefore = isCutOff(service) ? ServiceStore.getSearchFailure(service) : undefined;
  ServiceActions.performAddressSelection(service);
  const found = await findWebService(ServiceStore.getSoughtService(service), signal);
  if (signal?.aborted || !isStillInUse()) return false;

  if (found.state === 'found') {
    if (followNumbers(service, found.recorders)) return false;
    noteProof(service);
    prepare();
    ServiceActions.setVersion(service, found.currentVersion, found.latestVersion);
    ServiceActions.performAddressSelectionSuccess(service, found);
    return true;
  }
  // Whatever still asks, be it for video or by a tap on a door, must not reach somebody else's recorders.
  if (found.state === 'foreign' || found.state === 'unproven') service.setUrl(NOWHERE);
  ServiceActions.performAddressSelectionError(service, found.state);
  if (found.state === failureBefore) return false; // the user may have dismissed what was told of it
  logger.warn('look for the web service', service.name, found.state);
  if (found.state !== 'unproven')
    alertAbout(service, KZ._(ALERTS[found.state]), ServiceActions.performAddressSelection);
  return false;
}
