import type { AppState } from './app';
import type { CommonState } from './common';
import type { ListState } from './list';
import type { ServiceState } from './service';
import type { SettingsState } from './settings';

export type ContainerState = {
  readonly service: ServiceState;
  readonly settings: SettingsState;
  readonly app: AppState;
  readonly list: ListState;
  readonly common: CommonState;
};

/** An action that changes the state. What stays as it is keeps its record, by which others know that. */
export type ContainerChange = { readonly change: (state: ContainerState) => ContainerState };

/** An action that does more than that. */
export type ContainerThunk<Result = void> = (
  dispatch: ContainerDispatch,
  getState: () => ContainerState,
) => Result;

export type ContainerDispatch = {
  (action: ContainerChange): void;
  <Result>(action: ContainerThunk<Result>): Result;
};

/** An action that changes one part of the state. */
export const changeOf = <Part extends keyof ContainerState>(
  part: Part,
  change: (state: ContainerState[Part]) => ContainerState[Part],
): ContainerChange => ({
  change(state) {
    const next = change(state[part]);
    return next === state[part] ? state : { ...state, [part]: next };
  },
});
