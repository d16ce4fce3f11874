import type { SecurityIntegrationsDevice, Trigger } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { getAccess } from '../permissions/rights';
import { ask, type Callback } from '../request/call';
import { flagOf, idOf, needed, type Reader, readList, recordOf } from '../request/reading';
import type { Server } from '../Server';
import type { Service } from '../Service';
import type { ServerStatus } from '../server/statusRecords';
import { getTriggers } from '../server/triggers';
import { cameraOsdRecord } from './cameraOsdRecord';
import type { Publication } from './Subscription';
import type { TopicTable } from './topicTable';

/** What a poll has to go by. */
export type Polled = {
  /** The topic, without ids and session. */
  rawTopic: string;
  server: Server;
  ids: readonly unknown[];
  /** What was last heard of each item, by its id; nothing before the first answer. */
  baseline: ReadonlyMap<string, string> | undefined;
  setBaseline(baseline: ReadonlyMap<string, string>): void;
  questions: Questions;
};

/** Asks for what a topic tells, and publishes it. Rejects when there is no answer. */
export type Poll = (polled: Polled, publish: (...publication: Publication) => void) => Promise<void>;

/** The results of an operation. */
export const resultsOf = <Results extends readonly unknown[]>(
  operate: (callback: Callback<Results>) => void,
): Promise<Partial<Results>> =>
  new Promise((resolve, reject) =>
    operate((status, ...results) => (status.success ? resolve(results) : reject(status))),
  );

/** The list that an operation gives. */
export async function askForList<Item>(
  operate: (callback: Callback<[items: readonly Item[]]>) => void,
): Promise<readonly Item[]> {
  const [items = []] = await resultsOf(operate);
  return items;
}

/** The list that a path has under a name. A refusal without it is no empty one. */
export const askPath = <Element>(
  { service, sessionId }: Server,
  path: string,
  name: string,
  read: Reader<Element>,
) =>
  askForList<Element>((callback) =>
    ask(service, { path, data: { s: sessionId } }, callback, (reply) => [readList(reply, name, read)], {
      content: name,
    }),
  );

const cameraStatusRecord = recordOf({
  id: needed(idOf),
  status: needed(recordOf({ motion: flagOf, loss: flagOf })),
});

/** What several topics ask, so that one answer can serve them all. */
export const questions = {
  listServers: (service: Service) => askForList<Server>((callback) => service.getServers(callback)),
  listCameraStatus: (server: Server) =>
    askPath(server, urls.legacyWebsocketStatus, 'camera', cameraStatusRecord),
  listDevices: (server: Server) =>
    askForList<SecurityIntegrationsDevice>((callback) => server.getSecurityIntegrationsDevices(callback)),
};

export type Questions = typeof questions;

/** For a topic that tells everything each time. */
export const publishAll =
  <Result>(operate: (server: Server, callback: Callback<[result: Result]>) => void): Poll =>
  async ({ server }, publish) => {
    const [result] = await resultsOf<[Result]>((callback) => operate(server, callback));
    publish(result);
  };

/** For a topic that tells what is new or has changed, item by item. */
export const publishChanges =
  <Item extends { id: ItemId }>(
    list: (server: Server, questions: Questions) => Promise<readonly Item[]>,
    factsOf: (item: Item) => unknown,
    publicationOf: (item: Item) => Publication,
  ): Poll =>
  async (polled, publish) => {
    const { server, baseline } = polled;
    const items = await list(server, polled.questions);
    const values = new Map(items.map((item) => [`${item.id}`, JSON.stringify(factsOf(item)) ?? '']));
    polled.setBaseline(values);
    if (!baseline) return;
    for (const item of items) {
      if (baseline.get(`${item.id}`) !== values.get(`${item.id}`)) publish(...publicationOf(item));
    }
  };

/** A camera that doesn't say whether it is so is left out, and told of as soon as it does. */
const publishCameraStatus = (flag: 'motion' | 'loss') =>
  publishChanges(
    async (server, { listCameraStatus }) =>
      (await listCameraStatus(server)).filter(({ status }) => status[flag] !== undefined),
    ({ status }) => status[flag],
    ({ id, status }) => [id, status[flag]],
  );

/** Neither the status nor the whole topic, since both may hold the session. */
export const logFailedPoll = (rawTopic: string): void => log('Legacy subscription failed:', rawTopic);

/** Asks for each topic in place of the socket, and publishes the same. Video has none, and what few ask for loads late. */
export const polls: Readonly<Record<string, Poll>> = {
  server: async ({ rawTopic, server, questions }, publish) => {
    const listed = (await questions.listServers(server.service)).find(({ id }) => id === server.id);
    if (!listed) log('Target server removed from list:', rawTopic);
    publish(listed);
  },

  serverStatus: async ({ server }, publish) => {
    if (getAccess(server) === 'locked') return;
    const [status] = await resultsOf<[ServerStatus]>((callback) => server.getServerStatus(callback));
    if (status) publish(status.serverStatus);
  },

  devices: publishAll(({ configuration }, callback) => configuration.getDevicesConfiguration(callback)),

  cameraOsd: async ({ server }, publish) => {
    publish(await askPath(server, urls.legacyWebsocketCamerasOsd, 'camera', cameraOsdRecord));
  },

  triggers: publishChanges<Trigger>(
    (server) => askForList((callback) => getTriggers(callback, server)),
    ({ state, name }) => [state, name],
    (trigger) => [trigger],
  ),
  motion: publishCameraStatus('motion'),
  loss: publishCameraStatus('loss'),
} satisfies TopicTable<Poll>;
