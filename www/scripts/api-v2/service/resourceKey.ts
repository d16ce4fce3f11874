import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import type { Callback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { parseJson } from '../request/replyText';
import type { Service } from '../Service';

/** Fetches the key that proves requests to come from a page of the web service, and keeps it there. */
export function getResourceKey(service: Service, callback: Callback<[key: string]>): void {
  const fail = () => callback(new ResponseStatus(false, GENERAL_ERROR));
  ajax(
    {
      url: service.url() + urls.resourceKey,
      data: service.isXss() ? { output: 'json' } : {},
      dataType: 'text',
      isQuestion: true,
      success: (reply) => {
        const key = readKey(reply);
        if (!key || key === '-1') return fail();
        service.resourceKey = key;
        callback(new ResponseStatus(true), key);
      },
      error: fail,
    },
    service,
  );
}

/** The key as a parameter, where it is needed. Throws when it isn't there: the web service would refuse. */
export function keyField({ resourceKey }: Service, isNeeded: boolean): { key?: string } {
  if (!isNeeded) return {};
  if (!resourceKey) throw new Error('CSRF enforced, passthrough will not work.');
  return { key: resourceKey };
}

/** The key comes as the text "key=" and itself, or as JSON. */
function readKey(reply: unknown): string | undefined {
  if (typeof reply !== 'string') return keyOf(reply);
  return /^key=(\S+)\s*$/.exec(reply)?.[1] ?? keyOf(parseJson(reply));
}

function keyOf(record: unknown): string | undefined {
  const { key } = (record ?? {}) as { key?: unknown };
  return typeof key === 'string' ? key : undefined;
}
