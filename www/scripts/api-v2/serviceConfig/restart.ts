import type { ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, confirmed } from '../request/call';
import { flagOf } from '../request/reading';
import type { Service } from '../Service';
import { notifyOnServiceRestart, type RestartCallback } from '../service/restart';
import { addressAfterRestart } from './addressAfterRestart';
import { configCall, configChange, readConflicts } from './configCall';

export function restart(config: ServiceConfig, callback: RestartCallback, confirm: boolean): void {
  const { service } = config;
  const request = { path: urls.service, method: 'POST', data: { action: 'restart' } } as const;
  const onAnswer: Callback<[isUnseen: boolean]> = (status, isUnseen) => {
    if (!status.success) callback(status);
    else if (isUnseen) callback(status, service, false);
    else {
      moveAddresses(config);
      // A page that came by HTTPS may not ask a web service that no longer speaks it.
      const mayAsk = location.protocol !== 'https:' || config.updatedProtocol !== 'http';
      if (confirm && mayAsk) waitForReturn(service, callback);
      else callback(new ResponseStatus(true), service, false);
    }
  };
  const read = confirmed(({ xssPost }): [boolean] => [flagOf(xssPost) ?? false]);
  configCall(config, request, onAnswer, read, { allowsFormPost: true });
}

/** Has all further requests go to where the web service will be. */
function moveAddresses(config: ServiceConfig): void {
  const { service } = config;
  service.hostUrl = addressAfterRestart(service.hostUrl, config);
  if (service.effectiveUrl) service.setUrl(addressAfterRestart(service.effectiveUrl, config));
}

/** Calls back when a web service that restarts, whatever for, is there again. */
export function waitForReturn(service: Service, callback: RestartCallback): void {
  const {
    restartPollingInterval: interval,
    restartPollingMaxRetries: retries,
    restartPollingConfirmationsRequired: confirmations,
  } = service.config;
  notifyOnServiceRestart(callback, service, interval, retries, confirmations);
}

export function restoreDefaults(
  config: ServiceConfig,
  callback: Callback<[restart: boolean | undefined, conflicts?: number[]]>,
  excludePorts: boolean,
): void {
  const request = { path: urls.serviceRestoreDefaults, method: 'POST', data: { excludePorts } } as const;
  const read = (): [conflicts?: number[]] => {
    config.updatedProtocol = 'http'; // the certificate is among what is forgotten
    return [];
  };
  configChange(config, request, callback, read, {
    explain: () => 'An error occured.', // pages around the library may compare it, spelt like this
    readFailure: (reply) => ({ results: readConflicts(reply) }),
  });
}
