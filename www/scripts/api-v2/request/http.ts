import { config } from '../head/config';
import {
  encodeParameters,
  type FailedRequest,
  holdsSecret,
  type Request,
  withoutReply,
  withQuery,
} from './Request';
import { parseJson } from './replyText';

/** Whether the browser can send requests with credentials to other origins. */
export function corsSupported(): boolean {
  return 'credentials' in globalThis.Request.prototype;
}

type Outcome = { reply: unknown; headers: Headers; text: string } | FailedRequest;

/** Sends an ordinary request and reads the whole reply. */
export async function sendHttp(request: Request): Promise<void> {
  const outcome = await waitForReply(request);
  // Outside the exchange, so that a mistake in a handler is not taken for a lost reply.
  if ('reply' in outcome) request.success?.(outcome.reply, outcome.headers, outcome.text);
  else request.error?.(outcome);
}

/** Waits for as long as anybody wants the reply. */
function waitForReply(request: Request): Promise<Outcome> {
  const { url, timeout = config.requestTimeout, signal, isQuestion, hearLate } = request;
  const connection = new AbortController();
  return new Promise((resolve) => {
    let isAwaited = true;
    const giveUp = () => {
      isAwaited = false;
      resolve(withoutReply('timeout'));
      if (hearLate) hearOn(connection);
      else connection.abort();
    };
    const question = { url, askedAt: performance.now(), giveUp };
    const stopClock = runOutOfTime(timeout, giveUp);
    if (signal?.aborted) connection.abort(); // it never leaves
    signal?.addEventListener('abort', giveUp);
    if (isQuestion) questions.add(question);
    const noteReply = () => void questions.delete(question);
    void exchange(request, connection.signal, noteReply).then((outcome) => {
      stopClock();
      noteReply();
      unawaited.delete(connection);
      signal?.removeEventListener('abort', giveUp);
      if (isAwaited) resolve(outcome);
      else if ('reply' in outcome) hearLate?.(outcome.reply);
    });
  });
}

/** A browser sends a web service six requests at a time. So many of them may belong to what nobody waits for any more. */
const MOST_UNAWAITED = 2;

/** Those whose late reply is still to be heard, the oldest first. */
const unawaited = new Set<AbortController>();

function hearOn(connection: AbortController): void {
  unawaited.add(connection);
  const [oldest] = unawaited;
  if (unawaited.size > MOST_UNAWAITED) oldest?.abort();
}

const isSecure = (url: string) => new URL(url, location.href).protocol === 'https:';

/** The share of a request's time that is left for hearing what has arrived while the page was busy. */
const HEARING_SHARE = 0.1;

/**
 * Calls back when a request's time has run out. A busy page gets round to its timers before it hears the replies that
 * have come in time, so the last part of the time only begins when the page is awake. The returned function ends that.
 */
function runOutOfTime(timeout: number, giveUp: () => void): () => void {
  let timer = setTimeout(
    () => {
      timer = setTimeout(giveUp, timeout * HEARING_SHARE);
    },
    timeout * (1 - HEARING_SHARE),
  );
  return () => clearTimeout(timer);
}

/** Milliseconds after which a question that has had no answer may have got lost. */
const LOST_AFTER = 5000;

type Question = { url: string; askedAt: number; giveUp: () => void };

const questions = new Set<Question>();

/**
 * Gives up what was asked some time ago and has had no answer. A browser sends a web service six requests at a time: what has
 * got lost in a dead spot would hold up everything else until its own time is out. The last one may just take its time, such
 * as a search in a large recorder, and leaves room for others.
 *
 * @param address with which the addresses of these requests begin
 */
export function giveUpLost(address: string): void {
  const isLost = ({ url, askedAt }: Question) =>
    url.startsWith(address) && performance.now() - askedAt > LOST_AFTER;
  for (const { giveUp } of [...questions].filter(isLost).slice(0, -1)) giveUp();
}

async function exchange(
  {
    url,
    method = 'GET',
    data,
    body,
    dataType = 'json',
    repeatKeys,
    headers,
    withCredentials,
    successStatus,
    outlivesPage,
  }: Request,
  signal: AbortSignal,
  onReplyBegin: () => void,
): Promise<Outcome> {
  const parameters = encodeParameters(data, repeatKeys);
  const contentType = body ? 'application/octet-stream' : 'application/x-www-form-urlencoded';
  try {
    const response = await fetch(method === 'GET' ? withQuery(url, parameters) : url, {
      method,
      headers: method === 'GET' ? headers : { 'Content-Type': contentType, ...headers },
      body: method === 'GET' ? undefined : (body ?? parameters),
      credentials: withCredentials ? 'include' : 'same-origin',
      cache: 'no-store', // a poll must hear the web service itself
      // A redirect may lead to plain HTTP, and a page isn't told where before the browser has sent everything again.
      redirect: holdsSecret(data) && isSecure(url) ? 'error' : 'follow',
      signal,
      keepalive: outlivesPage,
    });
    onReplyBegin();
    const responseText = await response.text();
    const { status, statusText, headers: replyHeaders } = response;
    const reply = dataType === 'text' ? responseText : parseJson(responseText);
    const isSuccess = successStatus ? status === successStatus : response.ok;
    return isSuccess && reply !== undefined
      ? { reply, headers: replyHeaders, text: responseText }
      : { status, statusText, responseText, headers: replyHeaders };
  } catch {
    return withoutReply(signal.aborted ? 'timeout' : 'error');
  }
}
