import { combineReducers, createAction, type UnknownAction } from '@reduxjs/toolkit';
import { documentIn, type StoredDocument } from '../../types/StoredDocument';
import app, { readAppState } from './app';
import type { ContainerState } from './ContainerState';
import common from './common';
import list, { readListState } from './list';
import service, { readServiceState } from './service';
import settings, { readSettingsState } from './settings';

/** Takes over what an earlier run, or a backup, has kept. */
export const stateRead = createAction<StoredDocument>('stateRead');
export const stateReset = createAction('stateReset');

const slices = combineReducers({ service, settings, app, list, common });

export function reducer(state: ContainerState | undefined, action: UnknownAction): ContainerState {
  if (stateReset.match(action)) return slices(undefined, action);
  const next = slices(state, action);
  if (!stateRead.match(action)) return next;
  return {
    service: action.payload.service ? readServiceState(documentIn(action.payload, 'service')) : next.service,
    settings: readSettingsState(documentIn(action.payload, 'settings')),
    app: readAppState(documentIn(action.payload, 'app')),
    list: readListState(documentIn(action.payload, 'list')),
    common: next.common,
  };
}
