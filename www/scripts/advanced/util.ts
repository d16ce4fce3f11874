import { formatString } from '@brinmoor/localization/formatString';
import * as queries from './state/queries';

/** The helpers that scripts of host pages find as `KZ.ui.util`. The client itself imports each from its module. */
export const util = {
  formatString,
  serverInfoForServerId: queries.serverInfoForServerId,
  serverInfoForSessionId: queries.serverInfoForSessionId,
  serverInfoFromSessionId: queries.serverInfoForSessionId,
  state: {
    findServerFromId: queries.findServerFromId,
    getServerIndex: queries.getServerIndex,
    getServerInfo: queries.getServerInfo,
    getLoadedServers: queries.getLoadedServers,
    getServersList: queries.getServersList,
    checkForToken: queries.checkForToken,
    reachedMaxEnabledServers: queries.reachedMaxEnabledServers,
  },
};
