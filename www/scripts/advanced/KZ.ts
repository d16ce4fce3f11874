import { controllers, lateWidgets, widgets } from './constructors';
import { COMPANY_NAME, PRODUCT_NAME } from './core/brand';
import { publish, subscribe, unsubscribe } from './core/bus';
import * as limits from './core/limits';
import { messages } from './core/messages';
import { _, type Localization, N_ } from './core/texts';
import { types } from './core/types';
import { state } from './state/state';
import { util } from './util';

/** What scripts of the host page find under the global name `KZ`. The client itself uses imports. */
const namespace = {
  messages,
  ui: { ...widgets, ...lateWidgets, util },
  controller: { ...controllers, state },
  types,
  COMPANY_NAME,
  PRODUCT_NAME,
  defaultSearchTime: limits.defaultSearchTime,
  minimumSearchTimeMs: limits.minimumSearchTimeMs,
  maximumSearchTimeMs: limits.maximumSearchTimeMs,
  maximumInputsAllowed: limits.maximumInputsAllowed,
  maximumEnabledServers: limits.maximumEnabledServers,
  _,
  N_,
  publish,
  subscribe,
  unsubscribe,
};

declare global {
  /** There before the client where the host page has put something on it, such as the translations. */
  var KZ: (Partial<typeof namespace> & { localization?: Localization }) | undefined;
}

/** Keeps what the host page has put there. */
export function publishNamespace(): void {
  globalThis.KZ = Object.assign(globalThis.KZ ?? {}, namespace);
}
