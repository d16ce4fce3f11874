import { useEffect } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import {
  type ConnectionType,
  ConnectionTypes,
  ConnectionTypesValues,
  getConnectionType,
} from '../libs/device/deviceNetwork';
import { formatString } from '../libs/UiUtils';
import APIFetchStore from '../stores/APIFetchStore';
import ApplicationStore from '../stores/ApplicationStore';

/** Tells the user, and the application, when the device loses its network and when it has one again. Draws nothing. */
export function ConnectionStateMonitor() {
  useEffect(followNetwork, []);
  return null;
}

function followNetwork(): () => void {
  look();
  const unsubscribes = [
    appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => isPaused || look()),
    // Not every phone announces the end of a dead spot. It may name a network by now, or a web service is found all the same.
    APIFetchStore.listen(() => ApplicationStore.isAppOffline() && look()),
    appFlux.listenTo(ServiceActions.performAddressSelectionSuccess, () => note(false)),
  ];
  window.addEventListener('offline', onOffline);
  window.addEventListener('online', onOnline);
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
    window.removeEventListener('offline', onOffline);
    window.removeEventListener('online', onOnline);
  };
}

/** A device that starts without a network announces nothing, nor may it tell what has changed during a pause. */
const look = () => note(!navigator.onLine || getConnectionType() === ConnectionTypes.none);

function note(isOffline: boolean): void {
  if (isOffline !== ApplicationStore.isAppOffline()) ApplicationActions.setOfflineState.defer(isOffline);
}

function onOffline(): void {
  tell(KZ._('No network connection available.'));
  ApplicationActions.setOfflineState(true);
}

function onOnline(): void {
  const kind = getConnectionType();
  const network = KZ._(ConnectionTypesValues[NAMED_AS[kind] ?? kind]);
  tell(formatString(KZ._('Network connection has changed to {0}.'), [network]));
  // Not deferred: start-up might end in between, and the reconnection that follows it would have missed the event.
  ApplicationActions.setOfflineState(false);
}

/** Whoever drives through tunnels needn't read of each of them. */
const tell = (message: string) => ApplicationActions.setSnackbar.defer({ message, topic: 'network' });

const NAMED_AS: Partial<Record<ConnectionType, ConnectionType>> = {
  cell_2g: ConnectionTypes.cell,
  cell_3g: ConnectionTypes.cell,
  cell_4g: ConnectionTypes.cell,
  // A phone may announce a network before it knows which.
  none: ConnectionTypes.unknown,
};
