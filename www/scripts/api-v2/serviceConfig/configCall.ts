import type { ServiceConfig } from '../admin/ServiceConfig';
import { type Callback, type CallOptions, call, confirmed, type ServiceRequest } from '../request/call';
import type { Sent } from '../request/reading';

/** One request of the administration, which `configure` only lets through with a token. Its parameters keep their order. */
export function configCall<Reply extends object = Sent, Results extends readonly unknown[] | [] = []>(
  { service, authToken }: ServiceConfig,
  { data, ...request }: ServiceRequest,
  callback: Callback<Results> | undefined,
  read: (reply: Reply) => Results,
  options?: CallOptions<Reply, Results>,
): void {
  call(service, { ...request, data: { auth: authToken, ...data } }, callback, read, options);
}

type ChangeReply = { restart?: boolean };

/**
 * The same for a change, which counts only when the reply says that it has succeeded. Whether it takes a restart is its
 * first result; the others are what `read` returns.
 */
export function configChange<Reply extends object = Sent, Others extends readonly unknown[] | [] = []>(
  config: ServiceConfig,
  request: ServiceRequest,
  callback: Callback<[restart: boolean | undefined, ...Others]> | undefined,
  read: (reply: Reply) => Others,
  options?: CallOptions<Reply & ChangeReply, [restart: boolean | undefined, ...Others]>,
): void {
  const readAll = (reply: Reply & ChangeReply): [boolean | undefined, ...Others] => [
    reply.restart,
    ...read(reply),
  ];
  configCall(config, request, callback, confirmed(readAll), options);
}

/** What a refused change of ports tells besides: the ports that others have. The reply may be anything. */
export function readConflicts(reply: unknown): [restart?: boolean, conflicts?: number[]] {
  const { restart, conflicts } = (reply as { restart?: boolean; conflicts?: number[] } | undefined) ?? {};
  return [restart, conflicts];
}
