import { ResponseStatus } from '../ResponseStatus';
import type { Service } from '../Service';
import { call } from './call';
import { GENERAL_ERROR } from './errorText';

/** `call` for a record that may have no web service to ask: that is a failure like any other. */
export function callOwner<Results extends readonly unknown[] | []>(
  service: Service | null | undefined,
  ...[request, callback, read, options]: CallArguments<Results>
): void {
  if (service) call(service, request, callback, read, options);
  else {
    const noResults = [] as readonly unknown[] as Partial<Results>;
    callback?.(new ResponseStatus(false, GENERAL_ERROR), ...noResults);
  }
}

type CallArguments<Results extends readonly unknown[] | []> =
  Parameters<typeof call<Results>> extends [Service, ...infer Others] ? Others : never;
