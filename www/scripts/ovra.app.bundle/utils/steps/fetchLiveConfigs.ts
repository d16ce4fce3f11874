import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import { formatString } from '../../libs/UiUtils';
import { getServerStatus } from '../../stores/aggregators/Server';
import { hasFetchError } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import type { ClientView } from '../../types/ClientView';
import { ConnectionText, ConnectionTypes } from '../../types/ConnectionTypes';
import { getServerKey } from '../../types/StoreUtils';
import { SequenceProcessingQueue } from '../queue/SequenceProcessingQueue';
import { type QueuedItem, SequenceQueueItem } from '../queue/SequenceQueueItem';
import { alertAbout } from './createInitStep';
import {
  establishSession,
  getAudioDevices,
  getCameras,
  getProfiles,
  getTours,
  getViews,
} from './ServerInitItems';

/** How far the recorders of a web service have come. */
type LiveConfigs = {
  service: KZWEB2.Service;
  /** Those in use, once the step begins. */
  servers: readonly KZWEB2.Server[];
  /** Which of them is next. */
  index: number;
  storedView: ClientView | undefined;
  storedEventMonitorProfileName: string;
  storedTourName: string;
  queue: SequenceProcessingQueue;
};

/**
 * A step that logs in to the recorders of a web service, one after another, and fetches only what the live page needs
 * to show again what it showed last.
 *
 * @param storedEventMonitorProfileName the profile that was active then; may be empty, as may be the tour
 */
export function fetchLiveConfigs(
  service: KZWEB2.Service,
  storedView: ClientView | undefined,
  storedEventMonitorProfileName = '',
  storedTourName = '',
): SequenceQueueItem<[LiveConfigs]> {
  const queue = new SequenceProcessingQueue();
  const configs = {
    service,
    servers: [],
    index: 0,
    storedView,
    storedEventMonitorProfileName,
    storedTourName,
    queue,
  };
  const description = formatString(KZ._('{0} - Restoring Live View Items'), [service.name]);
  const step = new SequenceQueueItem<[LiveConfigs]>(queueNextServer, [configs], description, callbacks, 0);
  // Its time-outs are those of the steps inside, which must not go off when nobody waits for them any more.
  step.clearTimeout = () => queue.cleanup();
  return step;
}

const callbacks = {
  onBefore(item: SequenceQueueItem<[LiveConfigs]>) {
    const [configs] = item.params;
    configs.servers = ServerStore.getServersForService(configs.service).filter(ServerStore.isEnabled);
    item.shouldExecute = configs.servers.length > 0 && !hasFetchError(configs.service);
  },
  onProgress(item: SequenceQueueItem<[LiveConfigs]>) {
    const [{ queue, index, servers }] = item.params;
    queue.loop();
    item.complete = index === servers.length && queue.empty();
  },
};

/** Tells the user what is being done for which recorder. */
const progress = {
  onExecute({ description }: QueuedItem) {
    if (description) StartupActions.updateDescription(description);
  },
};

function queueNextServer(configs: LiveConfigs): void {
  const server = configs.servers[configs.index];
  if (!server) return;
  // Its log-in is left out, and so no step would tell.
  const { loginRequired } = ConnectionTypes;
  if (getServerStatus(server) === loginRequired)
    alertAbout(server, KZ._(ConnectionText[loginRequired]), ServerActions.performLogin);
  const next = SequenceQueueItem.fromSynchronous(queueNextServer, [configs]);
  configs.queue.addListener(progress); // only once, however many servers there are
  configs.queue.enqueue([...createSteps(server, configs), next], server.id);
  configs.index += 1;
}

function createSteps(server: KZWEB2.Server, configs: LiveConfigs): QueuedItem[] {
  const { items = [], audio } = configs.storedView ?? {};
  const isOwn = (item?: { serverKey: string }) => item?.serverKey === getServerKey(server);
  // Which cameras a tour shows is not known before its views have come.
  const isTouring = configs.storedTourName !== '';
  return [
    establishSession(server),
    ...(isTouring || items.some(isOwn) ? [getCameras(server)] : []),
    ...(isTouring || isOwn(audio?.input) || isOwn(audio?.output) ? [getAudioDevices(server)] : []),
    ...(isTouring ? [getViews(server), getTours(server)] : []),
    ...(configs.storedEventMonitorProfileName ? [getProfiles(server)] : []),
  ];
}
