import type * as KZWEB2 from '../../api-v2';
import { remember } from '../libs/flux/remember';
import APIFetchStore from '../stores/APIFetchStore';
import { getConnectedServers } from '../stores/aggregators/Server';
import { getServerKey } from '../types/StoreUtils';
import { isAskable } from './isAskable';

/**
 * The connected recorders that can be asked now. After a pause or a dead spot they wait for their new log-in: until their web
 * service is found, somebody else may have its address.
 */
export const getPolledServers = remember<readonly KZWEB2.Server[]>(() =>
  getConnectedServers().filter(
    (server) => isAskable(server) && !APIFetchStore.isRefreshing(getServerKey(server)),
  ),
);
