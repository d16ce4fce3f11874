import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';
import { flagIn, type StoredDocument } from '../../types/StoredDocument';
import { getServiceKey } from '../../types/StoreUtils';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import SettingsStore from '../SettingsStore';
import { type ContainerChange, type ContainerState, type ContainerThunk, changeOf } from './ContainerState';
import { usageStatsEnabled } from './settings';

const logger = Logger.getLogger('UsageStats');

/** Milliseconds between two reports: a day. */
const REPORT_INTERVAL = 24 * 60 * 60 * 1000;
/** Milliseconds. */
const REPORT_TIMEOUT = 30_000;

export type AppState = {
  /** Whether the user has said yes or no to usage statistics. */
  isStatsDialogConfirmed: boolean;
  /** When the last report was sent, in milliseconds since 1970; 0 before the first one. */
  lastReport: number;
};

/** Reads what an earlier run, or a backup, has kept. */
export const readAppState = (document: StoredDocument): AppState => ({
  isStatsDialogConfirmed: flagIn(document, 'isStatsDialogConfirmed'),
  lastReport: typeof document.lastReport === 'number' ? document.lastReport : 0,
});

const changeApp = (changed: Partial<AppState>): ContainerChange =>
  changeOf('app', (app) => ({ ...app, ...changed }));

export const confirmSendStatsDialog = (): ContainerChange => changeApp({ isStatsDialogConfirmed: true });

/** Whether there is nothing to show before the user adds a web service. */
export const shouldDisplayAddServerAlert = ({ service }: ContainerState): boolean =>
  service.services.length === 0;
export const shouldDisplaySendUsageStatsDialog = ({ app }: ContainerState): boolean =>
  !app.isStatsDialogConfirmed;

/** Whether this build can send usage statistics at all. How developers use theirs is of no interest. */
export const isStatsAvailable = (): boolean => OemContent.statistics !== '' && !import.meta.env.DEV;

/** Whether a report is due, and allowed. A clock that was once ahead must not end the reports. */
export const canSendStats = (state: ContainerState): boolean =>
  isStatsAvailable() &&
  usageStatsEnabled(state) &&
  Math.abs(Date.now() - state.app.lastReport) >= REPORT_INTERVAL;

/** Sends one report. One that does not arrive is not repeated: the next day brings another. */
export const sendUsageStats = (): ContainerThunk<Promise<void>> => async (dispatch) => {
  dispatch(changeApp({ lastReport: Date.now() }));
  const report = {
    settings: SettingsStore.getUsageStats(),
    services: ServiceStore.getServices().map((service) => ServiceStore.getUsageStats(getServiceKey(service))),
    servers: ServerStore.getServers().map((server) => ServerStore.getUsageStats(server)),
  };
  try {
    const { ok, status } = await fetch(OemContent.statistics, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(report),
      signal: AbortSignal.timeout(REPORT_TIMEOUT),
    });
    if (!ok) logger.warn('send usage statistics', status);
  } catch (reason) {
    logger.warn('send usage statistics', reason);
  }
};
