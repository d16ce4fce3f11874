import { config } from '../head/config';
import type { Service } from '../Service';
import { type Request, withoutReply } from './Request';

/**
 * Turns a request into one that goes as a script: the only road on which a page can read the reply of an older
 * web service on another site. It is always a GET, so the method meant travels along as a parameter.
 */
export function updateRequestForXss<
  Description extends Pick<Request, 'method' | 'data' | 'dataType' | 'timeout'>,
>(request: Description, service?: Service): Description {
  const { method = 'GET', data } = request;
  return {
    ...request,
    method: 'GET',
    dataType: 'script',
    timeout: config.jsonpRequestTimeout,
    data: {
      ...data,
      ...(method !== 'GET' && { verb: method }),
      ...(service && { key: service.resourceKey }),
    },
  };
}

/** Sends it. Clients of today never ask so, and load this last. */
export function sendScript(request: Request): void {
  const fail = () => request.error?.(withoutReply('error'));
  void import('./loadReply').then(({ loadReply }) => loadReply(request), fail);
}
