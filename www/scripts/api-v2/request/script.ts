import { config } from '../head/config';
import type { Service } from '../Service';
import { encodeParameters, type Request, withoutReply, withQuery } from './Request';

let scriptCount = 0;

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

/** Loads the reply as a script, which calls a function of the page with it. */
export function sendScript({
  url,
  data,
  repeatKeys,
  timeout = config.jsonpRequestTimeout,
  signal,
  hearLate,
  success,
  error,
}: Request): void {
  if (signal?.aborted) {
    error?.(withoutReply('timeout'));
    return;
  }
  const callback = `KZWEB2Reply${++scriptCount}`;
  const script = document.createElement('script');
  let reply: { content: unknown } | undefined;
  let isLate = false;

  const giveUp = () => {
    if (isLate || reply) return;
    isLate = true;
    error?.(withoutReply('timeout'));
  };
  const timer = setTimeout(giveUp, timeout);
  signal?.addEventListener('abort', giveUp);
  const receive = (content: unknown) => {
    reply = { content };
  };
  // The function stays until the script has run: a late one would find nothing to call, and fail.
  Object.assign(window, { [callback]: receive });
  script.onload = script.onerror = () => {
    Reflect.deleteProperty(window, callback);
    script.remove();
    signal?.removeEventListener('abort', giveUp);
    clearTimeout(timer);
    if (isLate) {
      if (reply) hearLate?.(reply.content);
    } else if (reply) success?.(reply.content, new Headers());
    else error?.(withoutReply('error'));
  };
  script.src = withQuery(url, encodeParameters({ ...data, callback }, repeatKeys));
  document.head.append(script);
}
