/*
 * Checks that whatever gets opened on a web service after its caller has stopped waiting is ended
 * there. A table pairs each opening with the request that must end it. The demo holds the opening,
 * the caller gives up or the web service is changed, and only then is the reply released; the
 * requests that the demo has noted are the evidence. The last two tests deal with log-ins alone.
 */
import { afterEach, expect, test } from 'vitest';
import { deviceIds } from '../../../../demo/site/depot/securityDevices';
import type { SteeredRequests } from '../../../../demo/steering';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { config, urls } = KZWEB2;

/**
 * Copied before any test shortens a timeout, and written back after each one.
 */
const usualConfig = { ...config };
afterEach(() => Object.assign(config, usualConfig));

type Callback = (status: KZWEB2.ResponseStatus, ...results: unknown[]) => void;

/** Whatever opens something on a web service, and the request that ends it. */
const openings: {
  what: string;
  /**
   * What the demo holds. An action or method narrows it down where the request that ends the thing
   * goes to the same path, as for exports.
   */
  open: SteeredRequests;
  send: (callback: Callback, depot: KZWEB2.Server, camera: KZWEB2.Camera) => void;
  /**
   * Written exactly as listRequests writes it: method, path, then the parameter names, those of
   * the query before those of the form.
   */
  end: string;
}[] = [
  {
    what: 'a log-in',
    open: urls.login,
    send: (callback, depot) => depot.login(callback, 'admin', 'harbour'),
    end: `GET ${urls.logout} s`,
  },
  {
    what: 'a search',
    open: urls.search,
    send: (callback, _depot, camera) => KZWEB2.getSearch(callback, [camera], ...recordedMinutes(1)),
    end: `GET ${urls.logout} s`,
  },
  {
    what: 'a timeline',
    open: urls.metadata,
    send: (callback, _depot, camera) => KZWEB2.getMetadata(callback, [camera], ...recordedMinutes(1)),
    end: `GET ${urls.logout} s`,
  },
  {
    what: 'a set of thumbnails',
    open: urls.thumbnail,
    send: (callback, _depot, camera) => camera.getThumbnailSearch(callback, ...recordedMinutes(1), 10),
    end: `GET ${urls.logout} s`,
  },
  {
    what: 'an export',
    open: { path: urls.videoexport, action: 'start' },
    send: (callback, depot, camera) => depot.videoExport(callback, [camera], 'mp4', ...recordedMinutes(1)),
    end: `GET ${urls.videoexport} export, action`,
  },
  {
    what: 'a digital-PTZ view',
    open: { path: urls.digitalPtz, action: 'make' },
    send: (callback, _depot, camera) => camera.createDigitalPtzCamera(callback, 'normal'),
    end: `POST ${urls.digitalPtz} s, ptz, action, key`,
  },
  {
    what: 'a log-in to a security device',
    open: { path: urls.securityIntegrationsDeviceLogin, method: 'POST' },
    send: (callback, depot) =>
      new KZWEB2.SecurityIntegrationsDevice(depot, deviceIds.doors).login(
        callback,
        new KZWEB2.SecurityIntegrationsDeviceCredsTraditional('guard', 'gate'),
      ),
    end: `DELETE ${urls.securityIntegrationsDeviceLogin} s, device, token`,
  },
];

async function startOpening({ open }: (typeof openings)[number]) {
  const { demo, service, depot, fetchCamera } = await startDepot({ anyOrigin: true });
  const camera = await fetchCamera('reception');
  await demo.hold(open);
  // The set-up has made requests of its own. Without them the list starts with the opening, which
  // the wait for exactly one request relies on.
  await demo.forgetRequests();
  /** What the web service was asked, such as "GET logout.web s". */
  const listRequests = async () =>
    (await demo.requests()).map(({ method, path, query, form }) => {
      const names = [...query, ...form].map(([name]) => name);
      return `${method} ${path} ${names.join(', ')}`;
    });
  return { demo, service, depot, camera, listRequests };
}

test.each(openings)('$what that is opened when nobody waits any more is ended', async (opening) => {
  const { demo, depot, camera, listRequests } = await startOpening(opening);
  // Set only now, so that the set-up keeps its usual time. The held opening then fails after 100
  // milliseconds.
  config.openingTimeout = 100;
  const [{ success }] = await answerOf<[KZWEB2.ResponseStatus]>((callback) =>
    opening.send(callback, depot, camera),
  );
  expect(success).toBe(false);
  expect(depot.isLoggedIn()).toBe(false);

  // The caller has already been told of the failure, so this reply can only be heard as a late
  // one.
  await demo.release(opening.open);

  await expect.poll(listRequests).toContain(opening.end);
});

test.each(openings)(
  '$what that is opened after the change to another web service is ended where it is',
  async (opening) => {
    const { demo, service, depot, camera, listRequests } = await startOpening(opening);
    const other = await startDemo({ anyOrigin: true });
    const answer = answerOf<[KZWEB2.ResponseStatus]>((callback) => opening.send(callback, depot, camera));
    // The opening has to reach the first web service before the host changes, or there would be
    // nothing to end there.
    await expect.poll(listRequests).toHaveLength(1);
    service.changeHost(other.url);

    await demo.release(opening.open);

    const [{ success }] = await answer;
    expect(success).toBe(false);
    await expect.poll(listRequests).toContain(opening.end);
    // Asked last, once the ending request has been seen, so that one sent to the wrong host would
    // show up.
    expect(await other.requests()).toEqual([]);
  },
);

test('a session that is opened after the log-out is ended as well', async () => {
  const { demo, depot } = await startDepot({ anyOrigin: true });
  await demo.hold(urls.login);
  depot.login(() => {}, 'admin', 'harbour');
  await expect.poll(() => demo.requests(urls.login)).toHaveLength(1);
  depot.logout();
  await demo.release(urls.login);
  // One is from the log-out above, the other ends the session that the released log-in has opened.
  await expect.poll(() => demo.requests(urls.logout)).toHaveLength(2);
  expect(depot.isLoggedIn()).toBe(false);
});

test('of what nobody waits for any more, only the newest request keeps its connection', async () => {
  const { demo, depot } = await startDepot({ anyOrigin: true });
  await demo.hold(urls.login);
  config.openingTimeout = 50;
  // Nothing releases these log-ins, so each attempt runs out of time before the next begins.
  // Giving one up aborts the connection kept for the one before, which leaves one at most.
  for (let attempt = 0; attempt < 5; attempt++)
    await answerOf((callback) => depot.login(callback, 'admin', 'harbour'));
  const countConnected = async () =>
    (await demo.requests(urls.login)).filter(({ isGivenUp }) => !isGivenUp).length;
  await expect.poll(countConnected).toBe(1);
});
