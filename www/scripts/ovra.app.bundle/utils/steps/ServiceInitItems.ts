import type * as KZWEB2 from '../../../api-v2';
import { hasRefusedLogin } from '../../actions/refusedLogins';
import ServiceActions from '../../actions/ServiceActions';
import { serviceRequiresAuth } from '../../libs/connection/OvraUtils';
import { formatString } from '../../libs/UiUtils';
import APIFetchStore, { type CallReference } from '../../stores/APIFetchStore';
import { isCutOff } from '../../stores/aggregators/Service';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import { APIFetchState } from '../../types/APIFetchState';
import { alertAbout, createInitStep } from './createInitStep';
import { getStoredExternalLogin, lacksExternalLogin, lacksStoredLogin } from './externalLogin';

/*
 * The steps that bring up a web service, in their usual order. What a step is to work with, such as credentials, is
 * read when it is made. No recorder needs what a web service says of itself: that comes meanwhile, and is asked for again where it
 * fails (`description.ts`).
 */

export const getAddresses = (service: KZWEB2.Service) =>
  createInitStep(service, ServiceActions.fetchAddresses, [service], {
    description: KZ._('{0} - Retrieving Network Configuration'),
    isAwaited: false,
    isWanted: () =>
      isReachable(service) && ServiceStore.apiMethodSupported(service, 'KZWEB2.Service.getAddresses'),
  });

export const getAuthType = (service: KZWEB2.Service) =>
  createInitStep(service, ServiceActions.fetchExternalAuthType, [service], {
    description: KZ._('{0} - Initializing'),
    isWanted: () => isReachable(service),
  });

/** Logs in to the web service itself, where it wants that. */
export function executeAuthLogin(service: KZWEB2.Service) {
  const login = getStoredExternalLogin(service);
  return createInitStep(service, ServiceActions.performExternalAuthLogin, [login], {
    description: KZ._('{0} - Authenticating'),
    isWanted() {
      if (!isReachable(service) || !serviceRequiresAuth(service)) return false;
      if (login.username && login.password) return true;
      if (lacksExternalLogin(service) && !StartupStore.isOver()) {
        alertAbout(
          service,
          formatString(KZ._('{0} Authentication required'), [service.name]),
          ServiceActions.performExternalAuthLogin,
        );
      }
      return false;
    },
    explain: () =>
      hasRefusedLogin(service) ? undefined : KZ._('An error occurred during the Tessaly login.'),
  });
}

export const getResourceKey = (service: KZWEB2.Service) =>
  createInitStep(service, ServiceActions.fetchResourceKey, [service], {
    description: KZ._('{0} - Retrieving Resource Key'),
    isWanted: () => isReachable(service) && !isLoginMissing(service),
  });

export const getFCMCapability = (service: KZWEB2.Service) =>
  createInitStep(service, ServiceActions.fetchFCMCapability, [service], {
    description: KZ._('{0} - Retrieving FCM Capability'),
    isAwaited: false,
    isWanted: () => isReachable(service) && !isLoginMissing(service),
  });

/** An old web service may lack much of the above and still have recorders. */
export const getServers = (service: KZWEB2.Service) =>
  createInitStep(service, ServiceActions.fetchServers, [service], {
    description: KZ._('{0} - Retrieving Servers'),
    isWanted: () =>
      isReachable(service) &&
      !hasFailed(service, ServiceActions.performExternalAuthLogin) &&
      !isLoginMissing(service),
    explain: () => KZ._('An error occurred while fetching servers.'),
  });

const hasFailed = (service: KZWEB2.Service, call: CallReference) =>
  APIFetchStore.getAPIFetchState(service, call) === APIFetchState.error;

const isReachable = (service: KZWEB2.Service) => ServiceStore.isEnabled(service) && !isCutOff(service);

/** Whether the web service refuses whatever it is asked, until the user has entered a log-in that works. */
function isLoginMissing(service: KZWEB2.Service): boolean {
  return lacksStoredLogin(service) || (lacksExternalLogin(service) && hasRefusedLogin(service));
}
