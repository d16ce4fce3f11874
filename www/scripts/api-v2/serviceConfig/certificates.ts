/*
 * Reads, sets up and deletes the certificate of a web service, sending its requests through
 * `configCall` or `configChange` with the same options for explaining a failure. A certificate of
 * one's own is set up in one step. One by ACME takes two: `configureAcmeSSL` returns a token, with
 * which `checkAcmeSSLStatus` is then called until the status is final. What they share is
 * `config.updatedProtocol`, from which a later restart derives the address of the web service, so
 * it must change only when the reply bears it out.
 */
import type { ServiceConfig } from '../admin/ServiceConfig';
import { AcmeSSLConfig, BasicSSLConfig, ExternalSSLConfig } from '../admin/SSLConfig';
import { acmeSSLRequestStatus } from '../head/serviceConfigTypes';
import { urls } from '../head/urls';
import { type Callback, confirmed } from '../request/call';
import { errorCodeOf, getErrorText } from '../request/errorText';
import { flagOf, listOf, needed, readText, recordOf, type Sent, textOf, timeOf } from '../request/reading';
import { configCall, configChange } from './configCall';

/** Whoever sets up a certificate wants to know exactly why it was refused. */
const explained = {
  explain: getErrorText,
  // Adds the code to the text in the status: a refusal with the text "Expired" and the code 7
  // arrives with both.
  readFailure: (reply: unknown) => ({ errorCode: errorCodeOf(reply) }),
};

export function getSSLConfigType(config: ServiceConfig, callback: Callback<[type: string]>): void {
  const read = (reply: Sent): [string] => [readText(reply, 'type')];
  configCall(config, { path: urls.serviceSSLConfigType }, callback, read, explained);
}

/**
 * Both kinds of certificate are described by this one shape, so `readBasicConfig` can serve both.
 */
const sslRecord = recordOf({
  enabled: flagOf,
  commonName: textOf,
  domains: listOf(textOf),
  valid: flagOf,
  expires: timeOf,
});

/**
 * There is no flag of its own for whether HTTPS is on: it follows from `readBasicConfig` returning
 * something other than null.
 */
export function getExternalSSLConfig(
  config: ServiceConfig,
  callback: Callback<[config: ExternalSSLConfig]>,
): void {
  const read = ({ sslConfig }: Sent): [ExternalSSLConfig] => {
    const basic = readBasicConfig(config, sslConfig);
    return [new ExternalSSLConfig(basic !== null, basic)];
  };
  configCall(config, { path: urls.serviceSSLExternalConfig }, callback, read, explained);
}

export function getAcmeSSLConfig(config: ServiceConfig, callback: Callback<[config: AcmeSSLConfig]>): void {
  const read = ({ sslConfig, autoRenew, acmeServer }: Sent): [AcmeSSLConfig] => {
    const basic = readBasicConfig(config, sslConfig);
    // These two stand beside `sslConfig` in the reply, so they are passed on even while HTTPS is
    // off.
    return [new AcmeSSLConfig(basic !== null, basic, flagOf(autoRenew), textOf(acmeServer))];
  };
  configCall(config, { path: urls.serviceSSLAcmeConfig }, callback, read, explained);
}

/** Null while HTTPS is off, when nothing else in the reply means anything. */
function readBasicConfig(config: ServiceConfig, sslConfig: unknown): BasicSSLConfig | null {
  const { enabled, commonName, domains, valid, expires } = needed(sslRecord)(sslConfig, 'sslConfig');
  if (!enabled) return null;
  // Reading has this side effect so that a restart finds the right address even if the certificate
  // was set up elsewhere. While HTTPS is off, the field keeps its value.
  config.updatedProtocol = 'https';
  return new BasicSSLConfig(commonName, domains, valid, expires);
}

export function configureExtSSL(
  config: ServiceConfig,
  callback: Callback<[restart: boolean | undefined]>,
  privateKey: string,
  certificate: string,
  chain?: string,
): void {
  // An undefined or empty chain spreads to nothing, so the parameter is left out.
  const data = { privateKey, certificate, ...(chain && { chain }) };
  const request = { path: urls.serviceSSLExternalConfig, method: 'POST', data } as const;
  // Runs only for a confirmed reply, so a refused certificate leaves the protocol alone. It adds
  // no results, and the callback gets just `restart`.
  const read = (): [] => {
    config.updatedProtocol = 'https';
    return [];
  };
  configChange(config, request, callback, read, explained);
}

export function configureAcmeSSL(
  config: ServiceConfig,
  callback: Callback<[token: string]>,
  domain: string | undefined,
  autoRenew: boolean,
  sans: readonly string[] | undefined,
  acmeServer: string | undefined,
  privateKey: string | undefined,
): void {
  // `autoRenew` is sent even when false, whereas the others need a value that isn't empty. An
  // empty array of `sans` still counts as one.
  const data = {
    autoRenew,
    ...(domain && { domain }),
    ...(acmeServer && { acmeServer }),
    ...(privateKey && { privateKey }),
    ...(sans && { sans }),
  };
  const request = { path: urls.serviceSSLAcmeConfig, method: 'POST', data } as const;
  // The token only says that the request is under way, so the protocol stays as it is until a
  // check reports success.
  const read = confirmed((reply): [string] => [readText(reply, 'token')]);
  configCall(config, request, callback, read, explained);
}

export function checkAcmeSSLStatus(
  config: ServiceConfig,
  callback: Callback<[restart: boolean, status: string]>,
  token: string,
): void {
  // Not wrapped in `confirmed`: a request that has failed is a result here, such as false and
  // "failed", and not an error of the call.
  const read = (reply: Sent): [boolean, string] => {
    const status = readText(reply, 'status');
    if (status === acmeSSLRequestStatus.success) config.updatedProtocol = 'https';
    return [flagOf(reply.restart) ?? false, status];
  };
  configCall(config, { path: urls.serviceSSLAcmeStatus, data: { token } }, callback, read, explained);
}

export function deleteSSLConfig(config: ServiceConfig, callback: Callback<[restart: boolean]>): void {
  const request = { path: urls.serviceSSLConfigType, method: 'DELETE' } as const;
  // The protocol goes back to HTTP only once the deletion is confirmed. A reply that doesn't
  // mention a restart counts as needing none.
  const read = confirmed(({ restart }): [boolean] => {
    config.updatedProtocol = 'http';
    return [flagOf(restart) ?? false];
  });
  configCall(config, request, callback, read, explained);
}
