/**
 * The older client library, for pages that load it as a script: they find it under the global name `kzweb`. It works
 * without `KZWEB2`.
 */
import { Camera } from './Camera';
import * as cameras from './cameras';
import { Date2IETF, IETF2Date } from './dates';
import { metadata, processMetadata } from './metadata';
import { processPresets, ptz } from './ptz';
import { parseJSON } from './replies';
import { isPassThroughServer, Server } from './Server';
import { ndCall, XSSPost } from './scriptCalls';
import * as searches from './search';
import * as servers from './servers';
import { genRand, settings, setXSS } from './settings';
import * as triggers from './triggers';
import * as views from './views';

/** The members call each other through the global object, since a host page may replace any of them. */
const members = {
  ...settings,
  ...cameras,
  ...searches,
  ...servers,
  ...triggers,
  ...views,
  Camera,
  Date2IETF,
  IETF2Date,
  Server,
  XSSPost,
  genRand,
  isPassThroughServer,
  metadata,
  ndCall,
  parseJSON,
  processMetadata,
  processPresets,
  ptz,
  setXSS,
};

export type Kzweb = typeof members;

declare global {
  var kzweb: Kzweb;
}

window.kzweb = members;
