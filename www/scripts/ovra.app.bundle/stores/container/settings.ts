import { documentIn, flagIn, type StoredDocument } from '../../types/StoredDocument';
import { type ContainerChange, type ContainerState, changeOf } from './ContainerState';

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

const changeSettings = (changed: Partial<SettingsState>): ContainerChange =>
  changeOf('settings', (settings) => ({ ...settings, ...changed }));
const changeAlerts = (changed: Partial<SettingsState['alerts']>): ContainerChange =>
  changeOf('settings', (settings) => ({ ...settings, alerts: { ...settings.alerts, ...changed } }));

export const setShowWebServiceUpdateAlerts = (outOfDateWebService: boolean): ContainerChange =>
  changeAlerts({ outOfDateWebService });
export const setShowWhatsNewAlerts = (whatsNew: boolean): ContainerChange => changeAlerts({ whatsNew });
export const setPreventSleepOption = (preventSleep: PreventSleepOptionType): ContainerChange =>
  changeSettings({ preventSleep });
export const setEnableUsageStats = (enableUsageStats: boolean): ContainerChange =>
  changeSettings({ enableUsageStats });

export const getAlertsSettings = ({ settings }: ContainerState): SettingsState['alerts'] => settings.alerts;
export const getPreventSleepOption = ({ settings }: ContainerState): PreventSleepOptionType =>
  settings.preventSleep;
export const usageStatsEnabled = ({ settings }: ContainerState): boolean => settings.enableUsageStats;
