import type { ThunkAction, UnknownAction } from '@reduxjs/toolkit';
import type { AppState } from './app';
import type { CommonState } from './common';
import type { ListState } from './list';
import type { ServiceState } from './service';
import type { SettingsState } from './settings';

export type ContainerState = {
  service: ServiceState;
  settings: SettingsState;
  app: AppState;
  list: ListState;
  common: CommonState;
};

/** An action that does more than change the state. */
export type ContainerThunk<Result = void> = ThunkAction<Result, ContainerState, undefined, UnknownAction>;
