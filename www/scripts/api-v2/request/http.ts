import { listenTo } from '@brinmoor/chain/listenTo';
import { runOutOfTime } from '@brinmoor/chain/runOutOfTime';
import { sendInTurn } from '@brinmoor/chain/sendInTurn';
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

/** Whether the browser can send requests with credentials to other origins. Every one can that runs this library. */
export const corsSupported = (): boolean => true;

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
  const { timeout = config.requestTimeout, signal, network, hearLate } = request;
  const { rank = 'atOnce', isWanted, findUrl } = request;
  const connection = new AbortController();
  return new Promise((resolve) => {
    let stage: 'waiting' | 'sent' | 'over' = 'waiting';
    let stopClock = () => {};
    const giveUp = () => {
      if (stage === 'over') return;
      stopClock();
      const mayHaveOpened = hearLate && stage === 'sent';
      stage = 'over';
      resolve(withoutReply('timeout'));
      if (mayHaveOpened) stopClock = hearOn(connection);
      else connection.abort();
    };
    const startClock = () => {
      if (stage === 'over') return; // what is still heard then has a time of its own
      stopClock();
      stopClock = runOutOfTime(timeout, giveUp);
    };
    const sendTo = (url: string, turn: AbortSignal) => {
      if (stage === 'over' || isWanted?.() === false) return undefined;
      stage = 'sent';
      return sendRequest({ ...request, url }, turn);
    };
    const send = (turn: AbortSignal) =>
      findUrl
        ? Promise.race([findUrl(), endOf(turn)]).then((url) => (url ? sendTo(url, turn) : undefined))
        : sendTo(request.url, turn);
    signal?.addEventListener('abort', giveUp);
    const leave = () => connection.abort(); // also what may have opened something: its answer can't come any more
    network?.addEventListener('abort', leave);
    if (signal?.aborted || network?.aborted) connection.abort(); // it never leaves
    const exchange = sendInTurn({
      address: withQuery(request.url, describe(request)),
      rank,
      takesLong: request.takesLong,
      opens: hearLate !== undefined,
      endsInSilence: request.endsInSilence,
      signal: connection.signal,
      onTurn: startClock,
      send,
      // A slow network may need longer for a long list. From its first part on, time runs out only while nothing comes.
      read: (response) => readReply(request, listenTo(response, startClock)),
    });
    void exchange
      .catch(() => withoutReply(connection.signal.aborted ? 'timeout' : 'error'))
      .then((outcome = withoutReply('timeout')) => {
        stopClock();
        signal?.removeEventListener('abort', giveUp);
        network?.removeEventListener('abort', leave);
        if (stage !== 'over') resolve(outcome);
        else if ('reply' in outcome) hearLate?.(outcome.reply);
      });
  });
}

/** Fails once a turn has ended. */
const endOf = (turn: AbortSignal) =>
  new Promise<never>((_resolve, reject) => {
    turn.addEventListener('abort', () => reject(turn.reason));
  });

/** What a request is about, for those who stand in the same line. A search or an export may hang, and the web service doesn't. */
function describe({ data: { s, search_id, export: id, camera, device } = {} }: Request): string {
  const asked = s || search_id || (id && `export${id}`); // the bare id may be that of a recorder, too
  return encodeParameters(
    { ...(asked && { s: asked }), ...(camera && { camera }), ...(device && { device }) },
    true,
  );
}

/** Whose late reply is still to be heard. It keeps its turn, so that is one at most. */
let unawaited: AbortController | undefined;

/** Milliseconds for which it is. By then, a session that it has opened has ended by itself. */
const LATEST = 5 * 60_000;

function hearOn(connection: AbortController): () => void {
  unawaited?.abort();
  unawaited = connection;
  const timer = setTimeout(() => connection.abort(), LATEST);
  return () => clearTimeout(timer);
}

const isSecure = (url: string) => new URL(url, location.href).protocol === 'https:';

function sendRequest(
  { url, method = 'GET', data, body, repeatKeys, headers, withCredentials, outlivesPage }: Request,
  signal: AbortSignal,
): Promise<Response> {
  const parameters = encodeParameters(data, repeatKeys);
  const contentType = body ? 'application/octet-stream' : 'application/x-www-form-urlencoded';
  return fetch(method === 'GET' ? withQuery(url, parameters) : url, {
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
}

async function readReply(
  { dataType = 'json', successStatus }: Request,
  response: Response,
): Promise<Outcome> {
  const responseText = await response.text();
  const { status, statusText, headers } = response;
  const reply = dataType === 'text' ? responseText : parseJson(responseText);
  const isSuccess = successStatus ? status === successStatus : response.ok;
  return isSuccess && reply !== undefined
    ? { reply, headers, text: responseText }
    : { status, statusText, responseText, headers };
}
