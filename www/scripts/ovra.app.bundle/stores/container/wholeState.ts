import { documentIn, type StoredDocument } from '../../types/StoredDocument';
import { readAppState } from './app';
import type { ContainerChange, ContainerState } from './ContainerState';
import { UNMEASURED } from './common';
import { readListState } from './list';
import { readServiceState } from './service';
import { readSettingsState } from './settings';

export const INITIAL_STATE: ContainerState = {
  service: readServiceState({}),
  settings: readSettingsState({}),
  app: readAppState({}),
  list: {},
  common: UNMEASURED,
};

/** Takes over what an earlier run, or a backup, has kept. */
export const stateRead = (document: StoredDocument): ContainerChange => ({
  change: ({ service, common }) => ({
    service: document.service ? readServiceState(documentIn(document, 'service')) : service,
    settings: readSettingsState(documentIn(document, 'settings')),
    app: readAppState(documentIn(document, 'app')),
    list: readListState(documentIn(document, 'list')),
    common,
  }),
});

export const stateReset = (): ContainerChange => ({ change: () => INITIAL_STATE });
