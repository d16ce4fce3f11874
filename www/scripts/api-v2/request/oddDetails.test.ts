import { afterEach, expect, test } from 'vitest';
import { resultsOf } from '../../../../test/browser/answerOf';
import { type Call, createCalls, type KnownIds, usualIds } from '../../../../test/browser/clientLibraryCalls';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';
import { polls, questions } from '../channel/polls';
import { rarePolls } from '../channel/rarePolls';
import { readPublications } from '../channel/readPublications';
import type { Publication, Topic } from '../channel/Subscription';

/*
 * Recorders of many ages send odd things. So every call is made once with a demo web service, and then again for each place of
 * its reply, in which something odd stands. That needs no further request.
 */

const { pubSubTopic, urls } = KZWEB2;

/** What callers get in the form in which it has come, as a text or as a number: ids, and what is only shown. */
const isOfEitherForm = (path: string) =>
  /(id|Id|inputs\.\*|Cameras\.\*|profile|\.camera|totalMemory|runningSince|^\.2\.\*|^\.0\.\*\.\*)$/.test(
    path,
  );

/** Calls that change more than they read, that end what others need, or that are another one under a second name. */
const isLeftOut = ({ name }: Call) =>
  /restart|restoreDefaults|logout|endSession|destroy|delete|endExport|applyUpdate|Server.getServerStatus/i.test(
    name,
  );

/** Calls that the demo refuses, some of them only in one version. Every other one has a reply to try. */
const isRefused = (name: string) =>
  /getAddresses|ArchiveTargets|getConfig$|Search.getStatus|ExtSSL|StoredCred|RVW|applyDigital/.test(name);

/** What a web service has answered, by the path. */
type Replies = Map<string, { body: string; headers: Headers }>;

const pathOf = (address: unknown) => new URL(`${address}`).pathname.slice(1);

const { fetch } = globalThis;
afterEach(() => {
  globalThis.fetch = fetch;
});

/** Makes a call, and notes what the web service answers. */
async function record(call: Call): Promise<Replies> {
  const replies: Replies = new Map();
  globalThis.fetch = async (address, init) => {
    const response = await fetch(address, init);
    if (response.ok)
      replies.set(pathOf(address), { body: await response.clone().text(), headers: response.headers });
    return response;
  };
  const { isSuccess } = await resultOf(call);
  return isSuccess ? replies : new Map();
}

/** Makes a call that is answered by what was noted, except for one path. */
function replay(call: Call, replies: Replies, odd?: { path: string; reply: unknown }): Promise<Outcome> {
  globalThis.fetch = async (address) => {
    const path = pathOf(address);
    const { body, headers } = replies.get(path) ?? {};
    return new Response(path === odd?.path ? JSON.stringify(odd.reply) : body, { headers });
  };
  return resultOf(call);
}

type Outcome = { isSuccess: boolean; results: unknown };

/** How a call ends. One that throws ends as well, and has failed. */
function resultOf({ send }: Call): Promise<Outcome> {
  const end = new AbortController();
  return new Promise<Outcome>((resolve) => {
    const fail = (event: Event) => {
      event.preventDefault();
      resolve({ isSuccess: false, results: 'thrown' });
    };
    addEventListener('unhandledrejection', fail, { signal: end.signal });
    addEventListener('error', fail, { signal: end.signal });
    send((status: KZWEB2.ResponseStatus, ...results: unknown[]) =>
      resolve({ isSuccess: status.success, results: { ...results.map((result) => describe(result)) } }),
    );
  }).finally(() => end.abort());
}

/** What a result tells, as plain records. Of recorders and web services within it, only that they are there. */
function describe(value: unknown, holders: readonly unknown[] = []): unknown {
  if (typeof value !== 'object' || value === null || value instanceof Date) return value;
  const isOwner = [KZWEB2.Server, KZWEB2.Service, KZWEB2.ServiceConfig].some((Kind) => value instanceof Kind);
  if (holders.includes(value) || (isOwner && holders.length > 1)) return 'known';
  const describeInner = (inner: unknown) => describe(inner, [...holders, value]);
  if (Array.isArray(value)) return value.map(describeInner);
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, describeInner(inner)]));
}

type Kind = 'missing' | 'null' | 'record' | 'list' | 'text' | 'number' | 'boolean' | 'date';

function kindOf(value: unknown): Kind {
  if (value === undefined) return 'missing';
  if (value === null) return 'null';
  if (Array.isArray(value)) return 'list';
  if (value instanceof Date) return 'date';
  if (typeof value === 'object') return 'record';
  return typeof value === 'string' ? 'text' : typeof value === 'number' ? 'number' : 'boolean';
}

const oddValues: readonly unknown[] = [undefined, null, { odd: {} }, [{}], 'odd', 5];

type Damage = {
  /** The members that lead there; "*" stands for any entry of a list. */
  place: string;
  kind: Kind;
  /** The whole reply, with this one damage. */
  reply: unknown;
};

/** Each place of a reply with each odd value. Of places that only differ by their entry, one is enough. */
function* damage(reply: unknown): Generator<Damage> {
  const done = new Set<string>();
  function* visit(value: unknown, keys: readonly string[], place: string): Generator<Damage> {
    if (done.has(place)) return;
    for (const odd of oddValues) {
      const kind = kindOf(odd);
      if (place && kind !== kindOf(value)) yield { place, kind, reply: replaceAt(reply, keys, odd) };
    }
    done.add(place);
    if (typeof value !== 'object' || value === null) return;
    for (const [key, inner] of Object.entries(value)) {
      const step = Array.isArray(value) ? '*' : key;
      yield* visit(inner, [...keys, key], place ? `${place}.${step}` : step);
    }
  }
  yield* visit(reply, [], '');
}

function replaceAt(holder: unknown, [key, ...further]: readonly string[], value: unknown): unknown {
  if (key === undefined) return value;
  const copy = Array.isArray(holder) ? [...holder] : { ...(holder as object) };
  Reflect.set(copy, key, replaceAt(Reflect.get(copy, key), further, value));
  return copy;
}

const isMissing = (detail: unknown) => (detail ?? null) === null;

/**
 * What an odd detail has cost besides itself.
 * @param depth how many lists lead to the damaged place: in each of them, one entry at most may be another one
 */
function* findLosses(whole: unknown, odd: unknown, depth: number, path = ''): Generator<string> {
  const [before, after] = [kindOf(whole), kindOf(odd)];
  if (before === 'list' && after === 'list') {
    const [entries, oddEntries] = [whole as unknown[], odd as unknown[]];
    const [texts, oddTexts] = [entries, oddEntries].map((list) => list.map((entry) => JSON.stringify(entry)));
    const changed = entries.filter((_, index) => !oddTexts?.includes(texts?.[index] ?? ''));
    const appeared = oddEntries.filter((_, index) => !texts?.includes(oddTexts?.[index] ?? ''));
    if (depth > 0 && changed.length > 1) yield `${path} lost ${changed.length} entries`;
    else if (changed.length === 1 && appeared.length === 1)
      yield* findLosses(changed[0], appeared[0], depth - 1, `${path}.*`);
  } else if (before === 'record' && after === 'record') {
    for (const [name, detail] of Object.entries(whole as object))
      yield* findLosses(detail, Reflect.get(odd as object, name), depth, `${path}.${name}`);
  } else if (before !== after && !isMissing(whole) && !isMissing(odd) && !isOfEitherForm(path)) {
    yield `${path} was a ${before} and is a ${after}`;
  }
}

/** A call may fail without the one thing that it is about, and without the web service's own word on its success. */
function mayFailWithout(places: readonly string[]): boolean {
  const [answer = '', ...others] = places
    .filter((place) => place !== 'success')
    .toSorted()
    .toReversed();
  return !answer.includes('*') && others.every((place) => answer.startsWith(`${place}.`));
}

/** What the channel tells, as if it were asked for: by polling, and from what comes over its socket. */
function createChannelCalls(server: KZWEB2.Server, known: KnownIds): Call[] {
  const inTurn = (name: string, tell: () => Promise<Publication[]>): Call => ({
    name,
    send: (callback) =>
      void tell().then(
        (publications) => callback(new KZWEB2.ResponseStatus(true), ...(publications as never[])),
        () => callback(new KZWEB2.ResponseStatus(false)),
      ),
  });
  const polled = Object.entries({ ...polls, ...rarePolls }).map(([name, poll]) =>
    inTurn(`poll ${name}`, async () => {
      const heard: Publication[] = [];
      await poll(
        {
          rawTopic: name,
          server,
          ids: [known.camera],
          baseline: new Map(),
          setBaseline: () => {},
          questions: name.includes('Sensor')
            ? { ...questions, listDevices: async () => [new KZWEB2.SecurityIntegrationsDevice(server, 1)] }
            : questions,
        },
        (...publication) => heard.push(publication),
      );
      return [[heard]].flat();
    }),
  );
  const lists: [topic: Topic, path: string, list: string][] = [
    [pubSubTopic.devices, urls.devices, 'devices'],
    [pubSubTopic.users, urls.users, 'users'],
    [pubSubTopic.userGroups, urls.userGroups, 'groups'],
    [pubSubTopic.cameras, urls.getCameraList, 'Cameras'],
    [pubSubTopic.cameraOsd, urls.legacyWebsocketCamerasOsd, 'camera'],
    [pubSubTopic.activeUsers, urls.serverUsers, 'users'],
    [pubSubTopic.plugins, urls.serverPlugins, 'plugins'],
    [pubSubTopic.associations, urls.associations, 'associations'],
    [pubSubTopic.securityIntegrationDevices, urls.securityIntegrationDevices, 'devices'],
  ];
  const published = lists.map(([topic, path, list]) =>
    inTurn(`publication ${topic.rawTopicStr}`, async () => {
      const address = `${server.service.url()}${path}?s=${server.sessionId}&output=json`;
      const reply = await (await globalThis.fetch(address)).json();
      return [readPublications(topic, { args: [reply[list]] as never }, server)];
    }),
  );
  return [...polled, ...published];
}

/** What an administrator of a web service has, with a certificate that was asked for. */
async function administer({ config }: KZWEB2.Service) {
  await resultsOf((done) => config.getAuthorization(done, 'admin', 'service'));
  const [settings] = await resultsOf<[KZWEB2.ServiceBasicConfiguration]>((done) =>
    config.getBasicSettings(done),
  );
  const [[update]] = await resultsOf<[KZWEB2.ServiceUpdate[]]>((done) => config.checkForUpdates(done));
  const [certificate] = await resultsOf<[string]>((done) => config.configureAcmeSSL(done, 'gate.test'));
  const check = () => resultsOf((done) => config.checkAcmeSSLStatus(done, certificate));
  await expect.poll(check).toContain('success');
  return {
    administration: config.authToken ?? '',
    settings,
    update: update?.version ?? '',
    certificate,
  };
}

/** The id of a message that has reached its display. */
async function pushMessage(depot: KZWEB2.Server): Promise<string> {
  const display = new KZWEB2.VideoPush(usualIds.display);
  await resultsOf((done) => display.updateClient(done, [depot], 'Wall', [], 4));
  const target = new KZWEB2.VideoPushTarget(display.id, 'Wall', [depot]);
  const message = new KZWEB2.VideoPushMessage(target, '', [0]);
  await resultsOf((done) => display.sendMessage(done, message));
  await resultsOf((done) => display.checkMessages(done, [depot]));
  return message.messageId;
}

/** A depot with everything that can be asked for, by its ids. */
async function startKnownDepot(version: string) {
  const { demo, service, depot, fetchCamera } = await startDepot({ anyOrigin: true, version });
  const [start, end] = recordedMinutes(10);
  const [, token] = await resultsOf<[KZWEB2.Server, string]>((done) =>
    depot.login(done, 'admin', 'harbour', true),
  );
  const camera = Object.assign(await fetchCamera('reception'), { server: depot });
  const [search] = await resultsOf<[KZWEB2.Search]>((done) => KZWEB2.getSearch(done, [camera], start, end));
  const [metadata] = await resultsOf<[KZWEB2.Metadata]>((done) =>
    KZWEB2.getMetadata(done, [camera], start, end),
  );
  const [thumbnails] = await resultsOf<[KZWEB2.ThumbnailSearch]>((done) =>
    camera.getThumbnailSearch(done, start, end, 60),
  );
  const [videoExport] = await resultsOf<[KZWEB2.VideoExport]>((done) =>
    depot.videoExport(done, [camera], 'mp4', start, end),
  );
  const [view] = await resultsOf<[KZWEB2.Camera]>((done) => camera.createDigitalPtzCamera(done, 'normal'));
  const [pushClient] = await resultsOf<[string]>((done) =>
    service.pushNotification.registerClient(done, KZWEB2.PushNotificationClientType.FCM, 'phone'),
  );
  await demo.triggerLink(depot.id, usualIds.link);
  const known: KnownIds = {
    ...usualIds,
    ...(await administer(service)),
    session: depot.sessionId,
    digitalView: view.id,
    search: search.searchId,
    metadata: metadata.sessionId,
    thumbnails: thumbnails.sessionId,
    videoExport: videoExport.id,
    token,
    pushClient,
    message: await pushMessage(depot),
    start,
    end,
  };
  // Each attempt begins anew, so that none finds what an odd reply has left.
  const createAll = () => {
    const fresh = Object.assign(new KZWEB2.Service(demo.url), {
      ignoreXss: true,
      resourceKey: service.resourceKey,
    });
    const server = new KZWEB2.Server(fresh, 'Harbour Depot', depot.id, false, depot.sessionId);
    return [...createCalls(fresh, known), ...createChannelCalls(server, known)].filter(
      (call) => !isLeftOut(call),
    );
  };
  return createAll;
}

test.each(['24.09.1.0', '9.5.0.0', '7.6.0.0'])(
  'an odd detail in the reply of version %s costs only itself',
  async (version) => {
    const createAll = await startKnownDepot(version);
    const create = (index: number): Call => {
      const call = createAll()[index];
      if (!call) throw new Error('There are fewer calls than before.');
      return call;
    };
    const costs = new Map<string, string>();
    for (const [index, { name }] of createAll().entries()) {
      const failures = new Set<string>();
      const replies = await record(create(index));
      if (replies.size === 0 && !isRefused(name)) costs.set(name, 'refused');
      const { results } = await replay(create(index), replies);
      for (const [path, { body }] of replies) {
        if (path === urls.version || !body.startsWith('{')) continue;
        for (const { place, kind, reply } of damage(JSON.parse(body))) {
          const odd = await replay(create(index), replies, { path, reply });
          const depth = place.split('.').filter((step) => step === '*').length;
          const [loss] = odd.isSuccess ? findLosses(results, odd.results, depth) : [];
          if (loss) costs.set(`${name}, ${place}`, `${kind}: ${loss}`);
          if (!odd.isSuccess) failures.add(place);
        }
      }
      if (!mayFailWithout([...failures])) costs.set(name, `fails without ${[...failures].join(' or ')}`);
    }
    expect(Object.fromEntries(costs)).toEqual({});
  },
);
