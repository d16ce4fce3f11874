import * as KZWEB2 from '../../../api-v2';

export type ApiSupportVersion = { name: string; version: KZWEB2.ServiceVersion };
export type ApiSupportItem = { name: string; supported: boolean };

const since = (name: string, ...version: [number, number, number, number]): ApiSupportVersion => ({
  name,
  version: new KZWEB2.ServiceVersion(...version),
});

/** What not every web service can do, and the version that brought it. What isn't listed here, all can do. */
export const ApiSupportVersions: readonly ApiSupportVersion[] = [
  since('KZWEB2.Search.getStatus', 7, 9, 7000, 0),
  since('KZWEB2.Search.getSearch (Audio)', 8, 7, 13, 0),
  since('KZWEB2.ServerConfig.getArchiveTargets', 9, 7, 0, 0),
  since('KZWEB2.VideoStream-websockets', 19, 5, 0, 0),
  since('KZWEB2.VideoStream-mutable-websockets', 20, 3, 100, 0),
  since('KZWEB2.Service.getAddresses', 19, 5, 0, 0),
  since('KZWEB2.AnalyticRule.pushNotificationSubscribe', 19, 8, 0, 0),
  since('KZWEB2.Service.getCapabilites', 23, 9, 0, 0),
];

/** What a web service of that version can do. */
export const generateApiSupportList = (serviceVersion: KZWEB2.ServiceVersion): ApiSupportItem[] =>
  ApiSupportVersions.map(({ name, version }) => ({ name, supported: !version.greaterThan(serviceVersion) }));

/** Whether a web service can do what is named. One whose version isn't known yet is taken to. */
export const isApiMethodSupported = (
  serviceVersion: KZWEB2.ServiceVersion | undefined,
  name: string,
): boolean => {
  const item =
    serviceVersion && generateApiSupportList(serviceVersion).find((method) => method.name === name);
  return item?.supported ?? true;
};
