import { ResponseStatus } from '../ResponseStatus';
import type { Service } from '../Service';
import { isPathMissing } from './answers';
import { ask, type Callback, type CallOptions, type ServiceRequest } from './call';
import type { Sent } from './reading';

/** Asks for a list that older web services don't know. One that has no such path has nothing to list, which is no failure. */
export function askForNewerList<Results extends readonly unknown[] | []>(
  service: Service,
  request: ServiceRequest,
  callback: Callback<Results>,
  read: (reply: Sent) => Results,
  options?: CallOptions<Results>,
): void {
  const checkService: ServiceRequest['checkService'] = (onAnswer) => service.getServers(onAnswer);
  const report: Callback<Results> = (status, ...results) => {
    if (isPathMissing(status)) callback(new ResponseStatus(true), ...read({}));
    else callback(status, ...results);
  };
  ask(service, { ...request, checkService }, report, read, options);
}
