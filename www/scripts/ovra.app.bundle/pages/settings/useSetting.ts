import { useSyncExternalStore } from 'react';
import store from '../../stores/container';
import SettingsStore from '../../stores/SettingsStore';

/** Something that the user can set, wherever it is kept. A change counts at once. */
export type Setting<Value extends boolean | number> = {
  get: () => Value;
  set: (value: Value) => void;
};

/** Gives the value of a setting, and draws the component again when this one has changed, and no other. */
export const useSetting = <Value extends boolean | number>(get: Setting<Value>['get']): Value =>
  useSyncExternalStore(listen, get);

function listen(onChange: () => void): () => void {
  const stops = [SettingsStore.listen(onChange), store.subscribe(onChange)];
  return () => stops.forEach((stop) => void stop());
}
