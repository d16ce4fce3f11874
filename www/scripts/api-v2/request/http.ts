import { config } from '../head/config';
import { encodeParameters, type FailedRequest, type Request, withQuery } from './Request';

/** Sends an ordinary request and reads the whole reply. */
export async function sendHttp(request: Request): Promise<void> {
  const outcome = await exchange(request);
  // Outside the exchange, so that a mistake in a handler is not taken for a lost reply.
  if ('reply' in outcome) request.success?.(outcome.reply, outcome.headers);
  else request.error?.(outcome);
}

type Outcome = { reply: unknown; headers: Headers } | FailedRequest;

async function exchange({
  url,
  method = 'GET',
  data,
  dataType = 'json',
  repeatKeys,
  headers,
  withCredentials,
  timeout = config.requestTimeout,
}: Request): Promise<Outcome> {
  const parameters = encodeParameters(data, repeatKeys);
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeout);
  try {
    const response = await fetch(method === 'GET' ? withQuery(url, parameters) : url, {
      method,
      headers:
        method === 'GET' ? headers : { 'Content-Type': 'application/x-www-form-urlencoded', ...headers },
      body: method === 'GET' ? undefined : parameters,
      credentials: withCredentials ? 'include' : 'same-origin',
      signal: abort.signal,
    });
    const text = await response.text();
    const failed = {
      status: response.status,
      statusText: response.statusText,
      responseText: text,
      headers: response.headers,
    };
    if (!response.ok) return failed;
    if (dataType === 'text') return { reply: text, headers: response.headers };
    try {
      return { reply: JSON.parse(text), headers: response.headers };
    } catch {
      return failed; // the caller sees status 200 with the text that is no JSON
    }
  } catch {
    const statusText = abort.signal.aborted ? 'timeout' : 'error';
    return { status: 0, statusText, responseText: '', headers: new Headers() };
  } finally {
    clearTimeout(timer);
  }
}
