/*
 * Reads and changes how the web service keeps its log, and fetches the text of the log itself.
 * Reading goes through `configCall`; the change goes through `configChange`, so it counts only
 * when confirmed and also tells whether it takes a restart.
 */
import type { Change, ServiceConfig } from '../admin/ServiceConfig';
import { ServiceLogFileConfiguration } from '../admin/ServiceSettings';
import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { numberOf, readText, type Sent, textOf } from '../request/reading';
import { configCall, configChange } from './configCall';

export function getLoggingSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceLogFileConfiguration]>,
): void {
  const read = ({ interval, type, count, level }: Sent): [ServiceLogFileConfiguration] => [
    new ServiceLogFileConfiguration(numberOf(interval), textOf(type), numberOf(count), numberOf(level)),
  ];
  configCall(config, { path: urls.serviceConfigLogging }, callback, read);
}

export function setLoggingSettings(
  config: ServiceConfig,
  callback: Change<ServiceLogFileConfiguration>,
  settings: ServiceLogFileConfiguration,
): void {
  // Picks the four members by name, so that nothing else on the object travels.
  const { level, type, interval, count } = settings;
  const data = { level, type, interval, count };
  const request = { path: urls.serviceConfigLogging, method: 'POST', data } as const;
  // Hands back the caller's own object, not values read from the reply.
  configChange(config, request, callback, () => [settings]);
}

export function getLog(config: ServiceConfig, callback: Callback<[text: string]>, lines?: number): void {
  // Only undefined omits the limit; 0 is sent like any other number.
  const data = lines === undefined ? {} : { lines };
  const read = (reply: Sent): [string] => [readText(reply, 'log')];
  configCall(config, { path: urls.serviceConfigLoggingFile, data }, callback, read);
}
