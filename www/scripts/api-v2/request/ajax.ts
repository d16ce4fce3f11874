import { steadyNow } from '@brinmoor/chain/steadyNow';
import { config } from '../head/config';
import { serviceAuthTypes } from '../head/serviceAuthTypes';
import type { ResponseStatus } from '../ResponseStatus';
import type { Service } from '../Service';
import { sendHttp } from './http';
import { getNetwork } from './network';
import { type FailedRequest, holdsSecret, type Request, withoutReply } from './Request';
import { saysNo } from './reading';
import { sendScript, updateRequestForXss } from './script';

/**
 * Sends a request to a web service, with the tokens it expects, on the road it can answer.
 * @param nonCorsForcePost whether a POST may go through a hidden frame, where its reply is lost
 */
export function ajax(sent: Request, service: Service, nonCorsForcePost = false): void {
  const request = withOwnRefusal(sent, service);
  const { data, body, isQuestion, timeout = config.requestTimeout } = request;
  const isSecret = holdsSecret(data);
  if (!service.isXss() || !(isSecret || body || isQuestion)) {
    chooseRoad(request, service, nonCorsForcePost);
    return;
  }
  // As long as the version is unknown a secret would travel in an address, where logs keep it, and bytes not at all.
  const needsVersion = isSecret || body !== undefined;
  const isSameHost = service.watchHost();
  const askedAt = steadyNow();
  const proceed = ({ success }: ResponseStatus) => {
    const isLate = steadyNow() - askedAt > timeout; // a door that opens by then would surprise whoever has asked for it
    if (isLate || !isSameHost() || (needsVersion && !success)) {
      request.error?.(withoutReply(isLate ? 'timeout' : 'error'));
    } else chooseRoad(request, service, nonCorsForcePost);
  };
  if (isSecret) service.confirmVersion(proceed);
  else service.version(proceed);
}

function chooseRoad(plainRequest: Request, service: Service, nonCorsForcePost: boolean): void {
  const request = withAdministrationToken(plainRequest, service);
  if (service.supportsCors()) {
    send(withServiceToken(request, service), service);
  } else if (!service.isXss()) {
    send(request, service);
  } else if (request.body) {
    request.error?.(withoutReply('error')); // neither a script nor a form could carry it
  } else if (nonCorsForcePost && request.method === 'POST') {
    // Clients of today never come here.
    import('./formPost').then(
      ({ XSSPost }) => {
        XSSPost(request.url, request.data, request.repeatKeys);
        request.success?.({ success: true, xssPost: true }, new Headers());
      },
      () => request.error?.(withoutReply('error')),
    );
  } else {
    send(updateRequestForXss(request, service), service);
  }
}

function send(plainRequest: Request, service: Service): void {
  const request = withPresentKey(forThisHost(plainRequest, service), service);
  if (request.dataType === 'script') {
    sendScript(request);
    return;
  }
  const { auth } = service;
  const { token } = auth;
  const error = (failed: FailedRequest) => {
    const isNews = auth.token === token; // else there is another log-in by now
    if (failed.status === 401 && isNews) auth.onUnauthorized?.();
    if (isLost(failed)) auth.onLost?.();
    request.error?.(failed);
  };
  void sendHttp({ ...request, error });
}

/** A proxy may lead to its log-in, at an origin whose pages no script can read, or at this one. */
const isLost = ({ status, statusText }: FailedRequest) => status < 300 && statusText !== 'timeout';

/**
 * Milliseconds in which a command leaves, or never. Later, it would surprise whoever has given it. So long without an answer, it
 * counts as lost: a connection that has died unnoticed would take it without a word.
 */
export const COMMAND_PATIENCE = 3000;

/** A web service that starts anew makes another resource key. What it refuses with the old one is sent once more. */
function withPresentKey(request: Request, service: Service): Request {
  const { data, signal } = request;
  const key = data?.key;
  if (!key || key !== service.resourceKey) return request;
  const sentAt = steadyNow();
  const address = service.url();
  const isSameHost = service.watchHost();
  const repeat = (giveUp: () => void) =>
    service.getResourceKey((_status, present = key) => {
      const isLate = signal?.aborted || steadyNow() - sentAt > COMMAND_PATIENCE;
      if (isLate || present === key) giveUp();
      else {
        const url = request.url.replace(address, () => service.url()); // it may have moved meanwhile
        send({ ...request, url, data: { ...data, key: present } }, service);
      }
    });
  return {
    ...request,
    success(reply, ...told) {
      const take = () => request.success?.(reply, ...told);
      if (saysNo(reply) && isSameHost()) repeat(take);
      else take();
    },
  };
}

/** Reports a refusal that may come from something in between as no reply, unless the web service itself answers there by now. */
function withOwnRefusal(request: Request, service: Service): Request {
  const { checkService, isQuestion } = request;
  if (!checkService) return request;
  let address = service.url();
  return {
    ...request,
    onFound(found) {
      address = found;
    },
    error(failed) {
      const { status, responseText } = failed;
      const isOwn = status < 400 || status >= 500 || saysNo(responseText);
      if (isOwn) return request.error?.(failed);
      checkService(({ success }) => {
        if (!success || service.url() !== address) request.error?.(withoutReply('error'));
        else if (isQuestion)
          ajax({ ...request, checkService: undefined }, service); // it may have been let through just now
        else request.error?.(failed);
      });
    },
  };
}

/** What one web service answers says nothing about the one that has taken its place meanwhile. */
function forThisHost(request: Request, service: Service): Request {
  const isSameHost = service.watchHost();
  const mustWait = request.rank !== undefined && request.rank !== 'atOnce';
  return {
    ...request,
    ...((mustWait || request.hearLate) && { network: getNetwork() }),
    ...(mustWait && holdsSecret(request.data) && { findUrl: urlFinder(request, service) }),
    success(reply, ...told) {
      if (isSameHost()) return request.success?.(reply, ...told);
      request.hearLate?.(reply);
      request.error?.(withoutReply('error'));
    },
  };
}

/** Gives the present address of a request, where the web service has to be found before each attempt. */
function urlFinder({ url, onFound }: Request, service: Service): Request['findUrl'] {
  const { findUrl } = service;
  const before = service.url();
  return (
    findUrl &&
    (async () => {
      const now = await findUrl();
      if (now) onFound?.(now);
      return now && url.replace(before, () => now);
    })
  );
}

/** A token that came in a reply header goes back in a header, and nowhere else. */
function withAdministrationToken(request: Request, { config }: Service): Request {
  if (!config.authToken || !config.secureAuthTokenMethod) return request;
  const { data } = request;
  return {
    ...withHeader(request, 'X-Service-Authorization', config.authToken),
    data: data && 'auth' in data ? { ...data, auth: '' } : data,
  };
}

function withServiceToken(request: Request, { auth }: Service): Request {
  const needsToken = auth.type !== serviceAuthTypes.unknown && auth.type !== serviceAuthTypes.none;
  return auth.token && needsToken ? withHeader(request, 'Authorization', auth.token) : request;
}

const withHeader = (request: Request, name: string, token: string): Request => ({
  ...request,
  headers: { ...request.headers, [name]: `Bearer ${token}` },
  withCredentials: true,
});
