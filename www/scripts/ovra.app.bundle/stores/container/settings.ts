import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { documentIn, flagIn, type StoredDocument } from '../../types/StoredDocument';
import type { ContainerState } from './ContainerState';

/** When the screen is kept awake. */
export const PreventSleepOption = {
  /** Never. */
  sleep: 'sleep',
  noSleepOnVideo: 'noSleepOnVideo',
  /** Always. */
  noSleep: 'noSleep',
} as const;
export type PreventSleepOptionType = (typeof PreventSleepOption)[keyof typeof PreventSleepOption];

export type SettingsState = {
  /** Which alerts are shown. */
  alerts: { outOfDateWebService: boolean; whatsNew: boolean };
  preventSleep: PreventSleepOptionType;
  enableUsageStats: boolean;
};

/** Reads what an earlier run, or a backup, has kept. */
export function readSettingsState(document: StoredDocument): SettingsState {
  const alerts = documentIn(document, 'alerts');
  const options = Object.values(PreventSleepOption);
  return {
    alerts: {
      outOfDateWebService: flagIn(alerts, 'outOfDateWebService', true),
      whatsNew: flagIn(alerts, 'whatsNew', true),
    },
    preventSleep: options.find((option) => option === document.preventSleep) ?? PreventSleepOption.sleep,
    enableUsageStats: flagIn(document, 'enableUsageStats'),
  };
}

const settings = createSlice({
  name: 'settings',
  initialState: readSettingsState({}),
  reducers: {
    setShowWebServiceUpdateAlerts(state, { payload }: PayloadAction<boolean>) {
      state.alerts.outOfDateWebService = payload;
    },
    setShowWhatsNewAlerts(state, { payload }: PayloadAction<boolean>) {
      state.alerts.whatsNew = payload;
    },
    setPreventSleepOption(state, { payload }: PayloadAction<PreventSleepOptionType>) {
      state.preventSleep = payload;
    },
    setEnableUsageStats(state, { payload }: PayloadAction<boolean>) {
      state.enableUsageStats = payload;
    },
  },
});

export default settings.reducer;
export const {
  setShowWebServiceUpdateAlerts,
  setShowWhatsNewAlerts,
  setPreventSleepOption,
  setEnableUsageStats,
} = settings.actions;

export const getAlertsSettings = ({ settings }: ContainerState): SettingsState['alerts'] => settings.alerts;
export const getPreventSleepOption = ({ settings }: ContainerState): PreventSleepOptionType =>
  settings.preventSleep;
export const usageStatsEnabled = ({ settings }: ContainerState): boolean => settings.enableUsageStats;
