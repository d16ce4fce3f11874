import { formatString } from '@brinmoor/localization/formatString';
import { html, type TemplateResult } from 'lit-html';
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

/** By what it says, so that an alert that is shown already is known again. */
const markups = new Map<string, TemplateResult>();

/** Shows a text as markup, since scripts of host pages pass names through `cleanString`. */
const alert = (markup: string, ...further: AlertDetails): void => {
  const template = markups.get(markup) ?? html(Object.assign([markup], { raw: [markup] }));
  markups.set(markup, template);
  showAlert(template, ...further);
};

type AlertDetails = Parameters<typeof showAlert> extends [unknown, ...infer Details] ? Details : never;

/** The helpers that scripts of host pages find as `KZ.ui.util`. The client itself imports each from its module. */
export const util = {
  ...dates,
  ...capabilities,
  ...measure,
  clearTextSelection,
  hasSupportedCameraFormats,
  supportsWebSockets,
  alert,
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
