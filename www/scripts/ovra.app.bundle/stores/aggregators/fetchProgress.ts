import * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { APIFetchState } from '../../types/APIFetchState';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import type { Peer } from '../../types/Peer';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { getServerKey, isServerKeyForService } from '../../types/StoreUtils';
import APIFetchStore, { type CallReference } from '../APIFetchStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import { isListOpen } from './lists';
import { getMissingServers } from './missingServers';
import { getServerState } from './Server';
import { getServiceStatus, hasListedServers } from './Service';

/** How far something has come that every recorder in use is asked for. */
export type FetchProgress = { state: 'loading' } | { state: 'complete' } | MissingProgress;

export type MissingProgress = {
  /** `gone` where none of those that have sent nothing is connected. */
  state: 'failed' | 'gone';
  /** Of the recorders and web services that have sent nothing. */
  names: readonly string[];
};

/** @param selection the key of a recorder that is in use; any other text stands for all that are */
export function getFetchProgress(call: CallReference, selection: string): FetchProgress {
  const states = listStates(call, selection);
  if (states.some(({ state }) => state === 'loading')) return { state: 'loading' };
  const missing = states.filter(isMissing);
  if (missing.length === 0) return { state: 'complete' };
  return {
    state: missing.some(({ state }) => state === 'failed') ? 'failed' : 'gone',
    names: missing.map(({ peer }) => peer.name),
  };
}

/**
 * The recorders and web services that are out of reach, or have failed to send it, also while others are still loading. A silent recorder
 * is being logged in to nearly all the time: until it answers, it is missing.
 */
export const getMissingPeers = (call: CallReference, selection: string): readonly Peer[] =>
  listStates(call, selection)
    .filter((each) => isMissing(each) || hasFailedLogin(each.peer))
    .map(({ peer }) => peer);

const hasFailedLogin = (peer: Peer): boolean =>
  peer instanceof KZWEB2.Server &&
  APIFetchStore.getLastOutcome(peer, ServerActions.performLogin) === APIFetchState.error;

type PeerState = { peer: Peer; state: State };

const isMissing = ({ state }: PeerState) => state === 'failed' || state === 'gone';

function listStates(call: CallReference, selection: string): readonly PeerState[] {
  const chosen = findPeerInUse(selection);
  return (chosen ? [chosen] : getPeersInUse()).map((peer) => ({
    peer,
    state: peer instanceof KZWEB2.Server ? getServerProgress(peer, call) : getServiceProgress(peer),
  }));
}

/** A web service that has told no recorders yet stands for those that it may have, unless the user wants none of them. */
const getPeersInUse = (): readonly Peer[] => [
  ...ServerStore.getEnabledServers(),
  ...getMissingServers(),
  ...ServiceStore.getEnabledServices().filter(
    (service) =>
      !hasListedServers(service) &&
      (getServiceStatus(service) !== ServiceConnectionState.disabled ||
        ServerStore.checkMinServerEnabled(service.slug)),
  ),
];

/** The recorder with this key if it is in use, be it out of reach. Until it is listed, its web service stands for it. */
export const findPeerInUse = (serverKey: string): Peer | undefined =>
  getPeersInUse().find((peer) =>
    peer instanceof KZWEB2.Server ? getServerKey(peer) === serverKey : isServerKeyForService(serverKey, peer),
  );

type State = FetchProgress['state'];

/** How far it has come with one recorder. */
export function getServerProgress(server: KZWEB2.Server, call: CallReference): State {
  switch (getServerState(server)) {
    case ConnectionTypes.connecting:
    case ConnectionTypes.performingLogin:
      return 'loading';
    case ConnectionTypes.connected:
    case ConnectionTypes.connectedWithErrors:
      return getListProgress(server, call);
    default:
      return 'gone';
  }
}

/** What has been answered once doesn't load again: until the next answer, the last one counts. */
function getListProgress(server: KZWEB2.Server, call: CallReference): State {
  switch (APIFetchStore.getLastOutcome(server, call)) {
    case APIFetchState.success:
      return 'complete';
    case APIFetchState.error:
      return 'failed';
    case APIFetchState.started:
      return 'loading';
    default:
      return isListOpen(server, call) ? 'loading' : 'complete'; // its turn will come, unless the user may not have it
  }
}

/** How far a web service has come with its list of recorders, which is still to come. */
export function getServiceProgress(service: KZWEB2.Service): State {
  switch (getServiceStatus(service)) {
    case ServiceConnectionState.connecting:
    case ServiceConnectionState.disabled: // its turn will come
      return 'loading';
    default:
      return 'gone';
  }
}
