import { noop } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { noteRefusal } from '../../api-v2/request/answers';
import { appFlux } from '../libs/appFlux';
import type { SearchFailure } from '../libs/connection/findWebService';
import type { ToldRecorders } from '../libs/connection/identity';
import { probe } from '../libs/connection/probe';
import type { ServiceVersions } from '../libs/connection/readServiceVersion';
import { Logger } from '../libs/Logger';
import type { AddressCandidate } from '../types/AddressCandidate';
import type { MigratedServices } from '../types/MigratedService';
import type { Peer } from '../types/Peer';
import type { ServiceUserData } from '../types/ServiceUserData';
import type { StoredDocument } from '../types/StoredDocument';
import { type Renewal, reportList } from './listings';
import { unlessOutdated } from './outdatedCalls';
import { allowLoginAgain, sendUnlessRefused } from './refusedLogins';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('ServiceActions');

/** Milliseconds. */
const UPDATE_PAGE_TIMEOUT = 5000;

export type AddedService = { service: KZWEB2.Service; userData: ServiceUserData };
export type ChangedService = { service: KZWEB2.Service; userData: Partial<ServiceUserData> };
export type NamedService = { service: KZWEB2.Service; name: string };
export type KnownVersion = { service: KZWEB2.Service } & ServiceVersions;
export type FetchedAddresses = {
  service: KZWEB2.Service;
  addresses: KZWEB2.ServiceAddresses;
  /** The recorders that get less through the relay, by hardware address. */
  throttled: readonly string[];
};
/** `type` is one of `KZWEB2.serviceAuthTypes`. */
export type FetchedExternalAuthType = { service: KZWEB2.Service; type: string };
export type ExternalAuthLogin = { service: KZWEB2.Service; username: string; password: string };
export type FailedExternalAuthLogin = { service: KZWEB2.Service; status: KZWEB2.ResponseStatus };
export type FetchedServers = { service: KZWEB2.Service; servers: readonly KZWEB2.Server[] };
export type RenumberedServers = { service: KZWEB2.Service; ids: ReadonlyMap<string, string> };
export type FetchedFCMCapability = { service: KZWEB2.Service; capable: boolean };
export type SelectedAddress = { service: KZWEB2.Service } & AddressCandidate & ToldRecorders;
export type FailedSearch = { service: KZWEB2.Service; reason: SearchFailure };
export type Refreshing = { service: KZWEB2.Service; server?: KZWEB2.Server; isRefreshing: boolean };
export type DirectRequest = { service: KZWEB2.Service; canDirectRequest: boolean };

/** What is done with one web service: its settings, the way to it, its own log-in, and what it tells. */
class ServiceActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  loadMigratedData(migrated: MigratedServices) {
    return migrated;
  }

  addService(added: AddedService) {
    return added;
  }

  /** The user's wish to connect, which gives refused passwords another try. */
  enableService(service: KZWEB2.Service) {
    allowLoginAgain(service);
    return service;
  }

  /** All calls count as never made. For the application's own new attempts, where `enableService` is the user's. */
  forgetCalls(service: KZWEB2.Service) {
    return service;
  }

  /** Tells that the log-in to a web service and its recorders, or to one recorder, may have ended, or that it can be relied on. */
  setRefreshing(peer: Peer, isRefreshing: boolean): Refreshing {
    return peer instanceof KZWEB2.Server
      ? { service: peer.service, server: peer, isRefreshing }
      : { service: peer, isRefreshing };
  }

  disableService(service: KZWEB2.Service) {
    return service;
  }

  deleteService(service: KZWEB2.Service) {
    return service;
  }

  /** For a web service that is in use, `disableService` goes before this and `enableService` behind it. */
  setUserData(changed: ChangedService) {
    allowLoginAgain(changed.service);
    return changed;
  }

  /** Tells how a web service calls itself. */
  setName(service: KZWEB2.Service, name: string): NamedService {
    return { service, name };
  }

  /** `utils/lookForService.ts` is looking for a web service. */
  performAddressSelection(service: KZWEB2.Service) {
    return service;
  }

  performAddressSelectionSuccess(
    service: KZWEB2.Service,
    { address, type, recorders, doubtful }: AddressCandidate & ToldRecorders,
  ): SelectedAddress {
    return { service, address, type, recorders, doubtful };
  }

  performAddressSelectionError(service: KZWEB2.Service, reason: SearchFailure): FailedSearch {
    return { service, reason };
  }

  /** Tells which version a web service is, and which is the latest: 0.0.0.0 where it names none. */
  setVersion(
    service: KZWEB2.Service,
    currentVersion: KZWEB2.ServiceVersion,
    latestVersion: KZWEB2.ServiceVersion,
  ): KnownVersion {
    return { service, currentVersion, latestVersion };
  }

  /** Asks where else the web service can be reached. */
  fetchAddresses(service: KZWEB2.Service) {
    const { fetchAddressesSuccess, fetchAddressesError } = ServiceActions;
    const report = reportOutcome(
      logger,
      'fetch addresses',
      service,
      fetchAddressesSuccess,
      fetchAddressesError,
    );
    service.getAddresses(report);
    return service;
  }

  fetchAddressesSuccess(
    service: KZWEB2.Service,
    addresses: KZWEB2.ServiceAddresses,
    throttled: readonly string[],
  ): FetchedAddresses {
    return { service, addresses, throttled };
  }

  fetchAddressesError(service: KZWEB2.Service) {
    return service;
  }

  /** Asks whether the web service wants a log-in of its own, and which. */
  fetchExternalAuthType(service: KZWEB2.Service) {
    const { fetchExternalAuthTypeSuccess, fetchExternalAuthTypeError } = ServiceActions;
    const report = reportOutcome(
      logger,
      'fetch external auth type',
      service,
      fetchExternalAuthTypeSuccess,
      fetchExternalAuthTypeError,
    );
    service.auth.getType(report);
    return service;
  }

  fetchExternalAuthTypeSuccess(service: KZWEB2.Service, type: string): FetchedExternalAuthType {
    return { service, type };
  }

  fetchExternalAuthTypeError(service: KZWEB2.Service) {
    return service;
  }

  /** Logs in to the web service itself. */
  performExternalAuthLogin({ service, username, password }: ExternalAuthLogin): ExternalAuthLogin {
    const { performExternalAuthLoginSuccess, performExternalAuthLoginError } = ServiceActions;
    const report = reportOutcome(
      logger,
      'perform external auth login',
      service,
      () => performExternalAuthLoginSuccess(service), // the token stays where it is
      performExternalAuthLoginError,
    );
    sendUnlessRefused(
      service,
      { username, password },
      (done) =>
        username && password ? service.auth.authenticate(done, username, password) : done(noCredentials),
      report,
    );
    return { service, username, password };
  }

  performExternalAuthLoginSuccess(service: KZWEB2.Service) {
    return service;
  }

  performExternalAuthLoginError(
    service: KZWEB2.Service,
    status: KZWEB2.ResponseStatus,
  ): FailedExternalAuthLogin {
    return { service, status };
  }

  performExternalAuthLogout(service: KZWEB2.Service) {
    const { performExternalAuthLogoutSuccess, performExternalAuthLogoutError } = ServiceActions;
    if (!service.auth.token) {
      performExternalAuthLogoutSuccess.defer(service); // a refusal would count as a failure of the web service
      return service;
    }
    const report = reportOutcome(
      logger,
      'perform external auth logout',
      service,
      performExternalAuthLogoutSuccess,
      performExternalAuthLogoutError,
    );
    service.auth.logout(report);
    return service;
  }

  performExternalAuthLogoutSuccess(service: KZWEB2.Service) {
    return service;
  }

  performExternalAuthLogoutError(service: KZWEB2.Service) {
    return service;
  }

  fetchResourceKey(service: KZWEB2.Service) {
    const { fetchResourceKeySuccess, fetchResourceKeyError } = ServiceActions;
    const report = reportOutcome(
      logger,
      'fetch resource key',
      service,
      () => fetchResourceKeySuccess(service), // the key stays where it is
      fetchResourceKeyError,
    );
    service.getResourceKey(report);
    return service;
  }

  fetchResourceKeySuccess(service: KZWEB2.Service) {
    return service;
  }

  fetchResourceKeyError(service: KZWEB2.Service) {
    return service;
  }

  fetchServers(service: KZWEB2.Service) {
    service.getServers(reportList(ServiceActions, 'fetchServers', service));
    return service;
  }

  /** Asks a web service once more that has listed its recorders. A failure changes nothing. */
  lookForServers(service: KZWEB2.Service, renewal: Renewal = noop) {
    const actions = { ...ServiceActions, fetchServersError: noop };
    service.getServers(reportList(actions, 'fetchServers', service, renewal));
  }

  fetchServersSuccess(service: KZWEB2.Service, servers: readonly KZWEB2.Server[]): FetchedServers {
    return { service, servers };
  }

  /** Files what belongs to recorders under their new ids, which are given by the old ones. */
  renumberServers(service: KZWEB2.Service, ids: ReadonlyMap<string, string>): RenumberedServers {
    return { service, ids };
  }

  /** Files what outlives its web service under other keys, which are given by those of the recorders. */
  awaitRecorders(keys: ReadonlyMap<string, string>) {
    return keys;
  }

  fetchServersError(service: KZWEB2.Service) {
    return service;
  }

  /** Asks whether the web service delivers push notifications. */
  fetchFCMCapability(service: KZWEB2.Service) {
    const { fetchFCMCapabilitySuccess, fetchFCMCapabilityError } = ServiceActions;
    const report = reportOutcome(
      logger,
      'fetch FCM capability',
      service,
      (_service, told: KZWEB2.ServiceCapabilites) =>
        fetchFCMCapabilitySuccess(service, told.pushnotifications_fcm),
      fetchFCMCapabilityError,
    );
    service.getCapabilites(report);
    return service;
  }

  fetchFCMCapabilitySuccess(service: KZWEB2.Service, capable: boolean): FetchedFCMCapability {
    return { service, capable };
  }

  fetchFCMCapabilityError(service: KZWEB2.Service) {
    return service;
  }

  /** Finds out whether the page that updates the web service can be opened from here. */
  determineCanUpdateDirectRequest(service: KZWEB2.Service) {
    const report = unlessOutdated(service, (canDirectRequest: boolean) =>
      ServiceActions.canUpdateDirectRequestDetermined({ service, canDirectRequest }),
    );
    probe(service.url() + KZWEB2.urls.service, UPDATE_PAGE_TIMEOUT).then(report);
    return service;
  }

  canUpdateDirectRequestDetermined(determined: DirectRequest) {
    return determined;
  }

  /** Tells the latest version of the web service that there is to install. */
  kzFileInfoRetrieved(version: KZWEB2.ServiceVersion) {
    return version;
  }
}

const ServiceActions = appFlux.createActions(ServiceActionSet, 'ServiceActions');
export default ServiceActions;

/** Who came with a cookie has entered none. An empty log-in would only bring the account nearer to being locked. */
const noCredentials = noteRefusal(
  new KZWEB2.ResponseStatus(false, 'There are no credentials.', KZWEB2.serverLoginError.invalidCredentials),
);
