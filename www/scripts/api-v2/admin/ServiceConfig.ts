import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { encode } from '../request/Request';
import type { Service } from '../Service';
import type { RestartCallback } from '../service/restart';
import { administer, configure } from './administer';
import type {
  DiscoveryServer,
  ServiceRemoteServerConfiguration,
  ServiceRemoteServerSettingsConfiguration,
  ServiceServerConfiguration,
} from './ServerConnection';
import type {
  ServiceAdminConfiguration,
  ServiceBasicConfiguration,
  ServiceExternalAuthConfiguration,
  ServiceLogFileConfiguration,
  ServicePortsConfiguration,
  ServiceUpdateConfiguration,
} from './ServiceSettings';
import { ServiceStatus } from './ServiceStatus';
import type { ServiceUpdate } from './ServiceUpdate';
import type { AcmeSSLConfig, ExternalSSLConfig } from './SSLConfig';

/**
 * How a change reports.
 *
 * `restart` says whether it only takes effect once the web service has been restarted. `changed` is the very record that
 * was given.
 */
export type Change<Changed> = Callback<[restart: boolean | undefined, changed: Changed]>;

/** The same for a connection to a recorder, and what became of its two accounts: each one of `credStatus`. */
export type ServerChange = Callback<
  [
    restart: boolean | undefined,
    server: ServiceServerConfiguration,
    passthroughStatus: string | undefined,
    powerUserStatus: string | undefined,
  ]
>;

/**
 * The administration of a web service itself, apart from its recorders. It begins with `getAuthorization`: without its
 * token, every other operation fails at once.
 *
 * Every web service has one from the first moment, so only what can't wait stands here. The rest loads when it is called.
 */
export class ServiceConfig {
  /** Proves the administration log-in; null while there is none. */
  authToken: string | null = null;
  /** Whether the token came in a reply header, and so travels in a request header instead of the parameters. */
  secureAuthTokenMethod = false;
  readonly status = new ServiceStatus(this);

  /** Where the web service will listen after a restart, as far as that is known. */
  updatedPorts: ServicePortsConfiguration | null = null;
  /** What it will speak then, where a certificate has come or gone. */
  updatedProtocol: 'http' | 'https' | undefined;
  /** Milliseconds before each question whether it is back. */
  restartPollingInterval = 3000;
  /** How many unanswered questions to bear in all. */
  restartPollingMaxRetries = 120;
  /** How many answers must come without a failure between them. */
  restartPollingConfirmationsRequired = 10;

  constructor(readonly service: Service) {}

  /** Notes the ports at which the web service will listen after a restart. */
  markPortsUpdated(ports: ServicePortsConfiguration): void {
    this.updatedPorts = { ...ports }; // whoever has the record may go on editing it
  }

  /** Logs in to the administration. */
  getAuthorization(callback: Callback<[config: ServiceConfig]>, username: string, password: string): void {
    administer(callback, (calls) => calls.getAuthorization(this, callback, username, password));
  }

  /** Logs out of it. */
  destroyAuthorization(callback: Callback<[config: ServiceConfig]>): void {
    const refusalText = 'No authorization to destroy.';
    configure(this, callback, (calls) => calls.destroyAuthorization(this, callback), refusalText);
  }

  /** The connections to recorders. Clients know the recorders behind them from `getServers` of the `Service`. */
  getServers(callback: Callback<[servers: ServiceServerConfiguration[]]>): void {
    configure(this, callback, (calls) => calls.getServers(this, callback));
  }

  /** Adds a connection. Its record gets the id that the web service gives it. */
  addServer(callback: ServerChange, server: ServiceServerConfiguration): void {
    configure(this, callback, (calls) => calls.addServer(this, callback, server));
  }

  updateServer(callback: ServerChange, server: ServiceServerConfiguration): void {
    configure(this, callback, (calls) => calls.updateServer(this, callback, server));
  }

  deleteServer(callback: Change<ServiceServerConfiguration>, server: ServiceServerConfiguration): void {
    configure(this, callback, (calls) => calls.deleteServer(this, callback, server));
  }

  /**
   * Reads connections from a server-list file.
   * @param wfxData the text of the file, the field of a form where the user has chosen it, or its address
   * @param callback may be left out for a field
   */
  importWfx(
    callback: Callback<[restart: boolean | undefined, servers: ServiceServerConfiguration[]]> | undefined,
    wfxData: string | HTMLInputElement,
    dataIsUrl = false,
  ): void {
    configure(this, callback ?? (() => {}), (calls) => calls.importWfx(this, callback, wfxData, dataIsUrl));
  }

  /**
   * Writes the connections to a server-list file.
   * @param downloadName has the browser save the file under this name, instead of handing over its text
   */
  exportWfx(callback: Callback<[text: string]>, downloadName?: string): void {
    configure(this, callback, (calls) => calls.exportWfx(this, callback, downloadName));
  }

  /** The recorders that connect to the web service by themselves. */
  getRemoteServers(callback: Callback<[servers: ServiceRemoteServerConfiguration[]]>): void {
    configure(this, callback, (calls) => calls.getRemoteServers(this, callback));
  }

  /** Adds one. Its record gets the id that the web service gives it. */
  addRemoteServer(
    callback: Change<ServiceRemoteServerConfiguration>,
    server: ServiceRemoteServerConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.addRemoteServer(this, callback, server));
  }

  updateRemoteServer(
    callback: Change<ServiceRemoteServerConfiguration>,
    server: ServiceRemoteServerConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.updateRemoteServer(this, callback, server));
  }

  deleteRemoteServer(
    callback: Change<ServiceRemoteServerConfiguration>,
    server: ServiceRemoteServerConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.deleteRemoteServer(this, callback, server));
  }

  getRemoteServersSettings(callback: Callback<[settings: ServiceRemoteServerSettingsConfiguration]>): void {
    configure(this, callback, (calls) => calls.getRemoteServersSettings(this, callback));
  }

  setRemoteServersSettings(
    callback: Change<ServiceRemoteServerSettingsConfiguration>,
    settings: ServiceRemoteServerSettingsConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.setRemoteServersSettings(this, callback, settings));
  }

  /** The recorders that the web service has found in its own network. */
  getDiscoveredServers(callback: Callback<[servers: DiscoveryServer[]]>): void {
    configure(this, callback, (calls) => calls.getDiscoveredServers(this, callback));
  }

  getLoggingSettings(callback: Callback<[settings: ServiceLogFileConfiguration]>): void {
    configure(this, callback, (calls) => calls.getLoggingSettings(this, callback));
  }

  setLoggingSettings(
    callback: Change<ServiceLogFileConfiguration>,
    settings: ServiceLogFileConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.setLoggingSettings(this, callback, settings));
  }

  /** The log, or its last lines. */
  getLog(callback: Callback<[text: string]>, numberLines?: number): void {
    configure(this, callback, (calls) => calls.getLog(this, callback, numberLines));
  }

  /** An address from which a browser saves the log; null without an administration log-in, whose token it has. */
  getLogDownloadUrl(): string | null {
    const { authToken, service } = this;
    const query = `?format=text&download=true&auth=${encode(authToken ?? '')}`;
    return authToken && service.url() + urls.serviceConfigLoggingFile + query;
  }

  getBasicSettings(callback: Callback<[settings: ServiceBasicConfiguration]>): void {
    configure(this, callback, (calls) => calls.getBasicSettings(this, callback));
  }

  /** `conflicts` are the ports that others use already. They come with a failure. */
  setBasicSettings(
    callback: Callback<
      [restart: boolean | undefined, settings: ServiceBasicConfiguration, conflicts?: number[]]
    >,
    settings: ServiceBasicConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.setBasicSettings(this, callback, settings));
  }

  getUpdateSettings(callback: Callback<[settings: ServiceUpdateConfiguration]>): void {
    configure(this, callback, (calls) => calls.getUpdateSettings(this, callback));
  }

  setUpdateSettings(
    callback: Change<ServiceUpdateConfiguration>,
    settings: ServiceUpdateConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.setUpdateSettings(this, callback, settings));
  }

  getExternalAuthSettings(callback: Callback<[settings: ServiceExternalAuthConfiguration]>): void {
    configure(this, callback, (calls) => calls.getExternalAuthSettings(this, callback));
  }

  setExternalAuthSettings(
    callback: Change<ServiceExternalAuthConfiguration>,
    settings: ServiceExternalAuthConfiguration,
  ): void {
    configure(this, callback, (calls) => calls.setExternalAuthSettings(this, callback, settings));
  }

  getAdminSettings(callback: Callback<[settings: ServiceAdminConfiguration]>): void {
    configure(this, callback, (calls) => calls.getAdminSettings(this, callback));
  }

  setAdminSettings(callback: Change<ServiceAdminConfiguration>, settings: ServiceAdminConfiguration): void {
    configure(this, callback, (calls) => calls.setAdminSettings(this, callback, settings));
  }

  /**
   * Restarts the web service.
   * @param confirm whether to call back only when it is there again
   */
  restart(callback: RestartCallback, confirm = true): void {
    configure(this, callback, (calls) => calls.restart(this, callback, confirm));
  }

  /** Forgets all settings. `conflicts` are the ports that others use already. They come with a failure. */
  restoreDefaults(
    callback: Callback<[restart: boolean | undefined, conflicts?: number[]]>,
    excludePorts = false,
  ): void {
    configure(this, callback, (calls) => calls.restoreDefaults(this, callback, excludePorts));
  }

  /**
   * The newer versions of the web service.
   * @param updatesFileUrl where it looks for them, unless where it always does
   */
  checkForUpdates(callback: Callback<[updates: ServiceUpdate[]]>, updatesFileUrl?: string): void {
    configure(this, callback, (calls) => calls.checkForUpdates(this, callback, updatesFileUrl));
  }

  /** Where the certificate of the web service comes from, as `sslConfigType` has it. */
  getSSLConfigType(callback: Callback<[type: string]>): void {
    configure(this, callback, (calls) => calls.getSSLConfigType(this, callback));
  }

  getExternalSSLConfig(callback: Callback<[config: ExternalSSLConfig]>): void {
    configure(this, callback, (calls) => calls.getExternalSSLConfig(this, callback));
  }

  getAcmeSSLConfig(callback: Callback<[config: AcmeSSLConfig]>): void {
    configure(this, callback, (calls) => calls.getAcmeSSLConfig(this, callback));
  }

  /** Imports a certificate with its key, all of them as base64 text. */
  configureExtSSL(
    callback: Callback<[restart: boolean | undefined]>,
    privateKey: string,
    certificate: string,
    certificateChain?: string,
  ): void {
    configure(this, callback, (calls) =>
      calls.configureExtSSL(this, callback, privateKey, certificate, certificateChain),
    );
  }

  /**
   * Has the web service get a certificate by itself. `checkAcmeSSLStatus` tells by the token what became of it.
   * @param domain the web service's external address unless given
   * @param sans further names that the certificate is to hold for
   * @param privateKey as base64 text; a new one unless given
   */
  configureAcmeSSL(
    callback: Callback<[token: string]>,
    domain?: string,
    autoRenew = true,
    sans?: readonly string[],
    acmeServer?: string,
    privateKey?: string,
  ): void {
    configure(this, callback, (calls) =>
      calls.configureAcmeSSL(this, callback, domain, autoRenew, sans, acmeServer, privateKey),
    );
  }

  /** How far that is, as `acmeSSLRequestStatus` has it. */
  checkAcmeSSLStatus(callback: Callback<[restart: boolean, status: string]>, token: string): void {
    configure(this, callback, (calls) => calls.checkAcmeSSLStatus(this, callback, token));
  }

  /** Deletes certificate and key, whereupon the web service speaks plain HTTP. */
  deleteSSLConfig(callback: Callback<[restart: boolean]>): void {
    configure(this, callback, (calls) => calls.deleteSSLConfig(this, callback));
  }
}
