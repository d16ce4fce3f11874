import type * as KZWEB2 from '../../../../api-v2';
import { type ListState, matchesText } from '../../../common/list/listState';
import { ListTypes } from '../../../libs/ListTypes';
import { frequentServers, recentServers } from '../../../stores/aggregators/ListSelectionUtils';
import { getMissingServers } from '../../../stores/aggregators/missingServers';
import { getServerState } from '../../../stores/aggregators/Server';
import { getServiceStatus } from '../../../stores/aggregators/Service';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { ConnectionText } from '../../../types/ConnectionTypes';
import { ServiceConnectionState } from '../../../types/ServiceConnectionState';
import { getServerKey, getServiceKey } from '../../../types/StoreUtils';
import { normaliseAddress } from '../add/addresses';
import { renderStatusText } from './renderStatusText';

type ServerRows = {
  /** The keys of the recorders, and below them those of web services. */
  servers: string[];
  services: string[];
  /** How many there would be without a filter text. */
  total: number;
  /** Whether the user has yet to choose among them, as after the log-in to a site with several recorders. */
  isChoiceDue: boolean;
};

/** What the list shows: recorders, also those that are missing, and the web services that have none here or can't be used. */
export function getServerRows({ filterText, sort, selection }: ListState): ServerRows {
  const listed = getSelectedServers(selection)(sort);
  const servers = [...listed, ...getMissingServers()];
  const represented = new Set(listed.map(({ service }) => getServiceKey(service)));
  const services = ServiceStore.getServices().filter(
    (service) =>
      !represented.has(getServiceKey(service)) ||
      getServiceStatus(service) !== ServiceConnectionState.connected,
  );
  return {
    servers: servers
      .filter((server) => containsText(server, filterText))
      .map((server) => getServerKey(server)),
    services: services.filter((service) => serviceContainsText(service, filterText)).map(getServiceKey),
    total: servers.length + services.length,
    isChoiceDue: ServerStore.getEnabledKeys().length === 0 && (listed.length > 0 || services.some(isLeftOff)),
  };
}

/** All its recorders were off when the application started. What else keeps a web service from listing any, no tick mends. */
const isLeftOff = (service: KZWEB2.Service) => getServiceStatus(service) === ServiceConnectionState.disabled;

function getSelectedServers(selection: string) {
  if (selection === ListTypes.recent) return recentServers;
  return selection === ListTypes.frequent ? frequentServers : ServerStore.getServers;
}

// Without a text nobody asks for the states, and the list has nothing to do when one changes.

const containsText = (server: KZWEB2.Server, text: string) =>
  text === '' ||
  matchesText([server.name, server.service.hostUrl, KZ._(ConnectionText[getServerState(server)])], text);

const serviceContainsText = (service: KZWEB2.Service, text: string) =>
  text === '' ||
  matchesText(
    [normaliseAddress(service.hostUrl), renderStatusText({ service, status: getServiceStatus(service) })],
    text,
  );
