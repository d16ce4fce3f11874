import { config } from '../../api-v2/head/config';
import { errors } from '../../api-v2/head/errors';
import * as paths from '../../api-v2/head/paths';

/** What a host page may read and change. The library looks at it anew for every call. */
type Settings = {
  loginURL: string;
  logoutURL: string;
  serverListURL: string;
  cameraListURL: string;
  triggerURL: string;
  viewListURL: string;
  searchURL: string;
  speedURL: string;
  stepURL: string;
  timeURL: string;
  ptzURL: string;
  metadataURL: string;
  pullURL: string;
  /** Stands before each path on a page of the web service, and before that of single frames on every page. */
  subdir: string;
  /** The address of the web service, which ends in "/"; -1 on one of its own pages. */
  targetHost: string | -1;
  /** Proves requests for recorders without a log-in. The number -1: the web service wants one, and none is known. */
  key: string | -1;
  /** Milliseconds after which a soft trigger that is on is switched on again. */
  triggerRate: number;
  /** Of the script element that asks a web service on another site. */
  nodeID: string;
  /** Receives the answers to calls that are addressed with `setTarget`. */
  funcCB: (reply: unknown) => void;
  /** The stream of frames that name none: made when first needed, then kept. */
  defStreamId: string | undefined;
  ERROR_J: string;
  ERROR_H: string;
  ERROR_C: string;
};

export const settings: Settings = {
  loginURL: paths.login,
  logoutURL: paths.logout,
  serverListURL: paths.getServerList,
  cameraListURL: paths.getCameraList,
  triggerURL: paths.trigger,
  viewListURL: paths.getViewList,
  searchURL: paths.search,
  speedURL: paths.speed,
  stepURL: paths.step,
  timeURL: paths.time,
  ptzURL: paths.ptz,
  metadataURL: paths.metadata,
  pullURL: paths.legacyGetFrame,
  subdir: '',
  targetHost: -1,
  key: '-1',
  triggerRate: config.triggerPollingRate,
  nodeID: 'kzwebCall',
  funcCB: () => {},
  defStreamId: undefined,
  ERROR_J: errors.servers,
  ERROR_H: errors.login,
  ERROR_C: errors.config,
};

/** From now on, the page asks a web service on another site. */
export function setXSS(address: string): void {
  kzweb.targetHost = address;
}

/** An id that nobody else has. */
export const genRand = (): string =>
  [...crypto.getRandomValues(new Uint32Array(4))].map((part) => part.toString(16).padStart(8, '0')).join('');
