import { type LinkState, Repetition } from '@brinmoor/chain';
import { noop } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import {
  getPhoneShell,
  type PushBridge,
  type PushedNotification,
  type PushPlugin,
} from '../../host/phoneShell';
import { appFlux } from '../../libs/appFlux';
import { isiOS } from '../../libs/device/device';
import { ConnectionTypes, getConnectionType } from '../../libs/device/deviceNetwork';
import { followStores } from '../../libs/followStores';
import { Logger } from '../../libs/Logger';
import { canPush, determinePushType } from '../../libs/PushNotificationUtils';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { confirmInstallation } from '../../utils/installation';
import { announceAlerts } from '../../utils/managers/announceAlerts';
import { watchReturns } from './offerOnReturn';

const logger = Logger.getLogger('PushNotifyMonitor');

/** Milliseconds after which a phone that was asked lets no notifications through. Not every phone says so. */
const PATIENCE = 10_000;

/**
 * Registers the device until that has worked, and hears what the push network tells, until the returned function is called.
 *
 * A user who has refused notifications may allow them in the phone's settings, and not every phone tells that, or of the
 * refusal. So they are asked again when they come back from another application, and only then: for its question, Android
 * puts the application aside each time, even where it answers for the user.
 */
export function listenToPushNetwork(): () => void {
  const bridge = canPush() ? getPhoneShell()?.push : undefined;
  if (!bridge) return noop;
  let state: LinkState = 'notAsked';
  let disconnect = noop;
  /** Whether the phone has asked the user in the present attempt, and whether its question is still open. */
  let question: 'none' | 'open' | 'over' = 'none';
  let patience: number | undefined;

  const awaitAnswer = () => {
    clearTimeout(patience);
    patience = window.setTimeout(() => {
      const wasUserAsked = isiOS() || question === 'over';
      if (wasUserAsked && (state === 'asking' || state === 'refused') && !isOffline()) tellSilence();
    }, PATIENCE);
  };
  const follow = (news: LinkState) => {
    state = news;
    registration.follow();
  };
  const ask = () => {
    disconnect();
    question = 'none';
    follow('asking');
    disconnect = connect(bridge, follow, () =>
      follow(question === 'none' || isOffline() ? 'failed' : 'refused'),
    );
    awaitAnswer();
  };
  const followRunState = (isPaused: boolean) => {
    if (isPaused) {
      if (state === 'asking' && question === 'none' && !isiOS()) question = 'open';
    } else if (question === 'open') {
      question = 'over';
      awaitAnswer();
    } else if (state !== 'known') ask();
  };

  const registration = new Repetition({ owner: 'push', getState: () => state, ask, isHeld: isOffline });
  ask();
  const stops = [
    followStores(tellErrors),
    appFlux.listenTo(ApplicationActions.setRunState, followRunState),
    watchReturns(),
  ];
  return () => {
    registration.stop();
    clearTimeout(patience);
    disconnect();
    for (const stop of stops) stop();
  };
}

/** Where the phone says so, an attempt that has failed tells nothing of the user. */
const isOffline = () => getConnectionType() === ConnectionTypes.none;

/** Has the push network know the device, and listens to it until the returned function is called. */
function connect(bridge: PushBridge, follow: (news: LinkState) => void, fail: () => void): () => void {
  const plugin = bridge.init(
    isiOS()
      ? { ios: { badge: 'true', sound: 'true', alert: 'true' } }
      : { android: { clearNotifications: false } },
  );
  const stops = [
    plugin.on('registration', ({ registrationId }) => {
      follow(registrationId ? 'known' : 'failed');
      register(plugin, registrationId);
    }),
    plugin.on('notification', receive),
    plugin.on('error', ({ message }) => {
      logger.error('Error received from push notification plugin', message);
      // A device that is registered stays so, whatever else goes wrong.
      if (!PushNotificationsStore.getEnabled()) fail();
    }),
  ];
  return () => stops.forEach((stop) => void stop());
}

function register(plugin: PushPlugin, id: string | undefined): void {
  const type = determinePushType();
  if (!id || type === undefined) return;
  void confirmInstallation(id).then(() => PushNotificationsActions.setDeviceRegistration({ id, type }));
  if (!isiOS()) return;
  plugin.setApplicationIconBadgeNumber(
    () => logger.debug('Cleared push notification badges.'),
    () => logger.error('Failed to clear push notification badges.'),
    -1, // 0 would also remove the notifications that nobody has opened yet
  );
}

/** What opens a notification comes late. A second one that comes meanwhile waits for the same, and keeps its turn. */
async function receive(notification: PushedNotification): Promise<void> {
  const { receiveNotification } = await import('./receiveNotification');
  receiveNotification(notification);
}

/** Nobody else would tell whoever relies on them. */
function tellSilence(): void {
  SystemAlertsActions.addSilentPhoneAlert();
  const alert = SystemAlertsStore.getSilentPhoneAlert();
  if (alert) announceAlerts(alert.description);
}

function tellErrors(): void {
  const errors = PushNotificationsStore.getErrors();
  if (!errors) return;
  ApplicationActions.setSnackbar({ message: KZ._(errors) });
  PushNotificationsActions.clearErrors();
}
