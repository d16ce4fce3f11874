import { formatString } from '@brinmoor/localization/formatString';
import * as capabilities from './core/capabilities';
import * as dates from './core/dates';
import { clearTextSelection } from './core/elements';
import * as measure from './kit/measure';
import { askToConfirm } from './kit/modal/askToConfirm';
import { showAlert } from './kit/modal/showAlert';
import { hasSupportedCameraFormats } from './state/hasSupportedCameraFormats';
import * as queries from './state/queries';
import { supportsWebSockets } from './state/supportsWebSockets';

const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/**
 * Makes a text safe to be put into markup. Only scripts of host pages need it: the client puts every text into the page as
 * text, and a name that had gone through this would show "&amp;".
 */
const cleanString = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => entities[character] ?? '');

/** Escapes an id, so that scripts of host pages find its element; a "#" before it keeps its meaning. */
const escapeSelector = (selector: string): string =>
  selector.startsWith('#') ? `#${CSS.escape(selector.slice(1))}` : CSS.escape(selector);

/** The helpers that scripts of host pages find as `KZ.ui.util`. The client itself imports each from its module. */
export const util = {
  ...dates,
  ...capabilities,
  ...measure,
  clearTextSelection,
  hasSupportedCameraFormats,
  supportsWebSockets,
  alert: showAlert,
  confirm: askToConfirm,
  formatString,
  cleanString,
  escapeSelector,
  serverInfoForServerId: queries.serverInfoForServerId,
  serverInfoForSessionId: queries.serverInfoForSessionId,
  serverInfoFromSessionId: queries.serverInfoForSessionId,
  state: {
    findServerFromId: queries.findServerFromId,
    getServerIndex: queries.getServerIndex,
    getServerInfo: queries.getServerInfo,
    getLoadedServers: queries.getLoadedServers,
    getServersList: queries.getServersList,
    checkForToken: queries.checkForToken,
    reachedMaxEnabledServers: queries.reachedMaxEnabledServers,
  },
};
