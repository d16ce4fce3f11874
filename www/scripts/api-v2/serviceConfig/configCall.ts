import type { ServiceConfig } from '../admin/ServiceConfig';
import { type Callback, type CallOptions, call, confirmed, type ServiceRequest } from '../request/call';
import { flagOf, listOf, numberOf, recordOf, type Sent } from '../request/reading';

/** One request of the administration, which `configure` only lets through with a token. Its parameters keep their order. */
export function configCall<Results extends readonly unknown[] | []>(
  { service, authToken }: ServiceConfig,
  { data, ...request }: ServiceRequest,
  callback: Callback<Results> | undefined,
  read: (reply: Sent) => Results,
  options?: CallOptions<Results>,
): void {
  call(service, { ...request, data: { auth: authToken, ...data } }, callback, read, options);
}

/**
 * The same for a change, which counts only when the reply says that it has succeeded. Whether it takes a restart is its
 * first result; the others are what `read` returns.
 */
export function configChange<Others extends readonly unknown[] | []>(
  config: ServiceConfig,
  request: ServiceRequest,
  callback: Callback<[restart: boolean | undefined, ...Others]> | undefined,
  read: (reply: Sent) => Others,
  options?: CallOptions<[restart: boolean | undefined, ...Others]>,
): void {
  const readAll = (reply: Sent): [boolean | undefined, ...Others] => [flagOf(reply.restart), ...read(reply)];
  configCall(config, request, callback, confirmed(readAll), options);
}

const conflictRecord = recordOf({ restart: flagOf, conflicts: listOf(numberOf) });

/** What a refused change of ports tells besides: the ports that others have. The reply may be anything. */
export function readConflicts(reply: unknown): [restart?: boolean, conflicts?: number[]] {
  const told = conflictRecord(reply);
  return [told?.restart, told?.conflicts];
}
