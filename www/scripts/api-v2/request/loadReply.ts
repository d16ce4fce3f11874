import { config } from '../head/config';
import { findFreeName } from './findFreeName';
import { encodeParameters, type Request, withoutReply, withQuery } from './Request';

/** Loads the reply as a script, which calls a function of the page with it. */
export function loadReply({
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
  const callback = findFreeName('KZWEB2Reply');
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
  const end = () => {
    Reflect.deleteProperty(window, callback);
    script.remove();
    signal?.removeEventListener('abort', giveUp);
    clearTimeout(timer);
    if (isLate) {
      if (reply) hearLate?.(reply.content);
    } else if (reply) success?.(reply.content, new Headers());
    else error?.(withoutReply('error'));
  };
  script.onload = script.onerror = end;
  try {
    script.src = withQuery(url, encodeParameters({ ...data, callback }, repeatKeys));
    document.head.append(script);
  } catch {
    end(); // the page's security policy lets nobody name a script
  }
}
