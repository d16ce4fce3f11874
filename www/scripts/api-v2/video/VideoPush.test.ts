/*
 * Pushes views, settings and tours to a registered display and checks what arrives there and what
 * the sender learns of it. `startDisplay` registers two clients, Kim who sends and Wall who
 * receives. Well-formed messages go through the sending client, while damaged ones are pushed
 * directly to Wall's GUID, so that the receiving side has to cope with them.
 */
import { expect, test } from 'vitest';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { VideoPushCapabilities, VideoPushDisplaySettings, VideoPushMessageTypes, urls } = KZWEB2;

/** A client that sends, and the display to which it can. */
async function startDisplay() {
  const site = await startDepot();
  const { depot } = site;
  const [sender, wall] = [new KZWEB2.VideoPush(), new KZWEB2.VideoPush()];
  const capabilities = [VideoPushCapabilities.liveVideo];
  // Both clients start without a GUID and get one by registering. Sending and receiving fail
  // without it, so both registrations are awaited before a test goes on.
  await resultsOf((callback) => sender.updateClient(callback, [depot], 'Kim', capabilities, 4));
  const [guid] = await resultsOf<[string]>((callback) =>
    wall.updateClient(callback, [depot], 'Wall', capabilities, 16),
  );
  const receive = async () => {
    const [messages] = await resultsOf<[KZWEB2.VideoPushMessage[]]>((callback) =>
      wall.checkMessages(callback, [depot]),
    );
    return messages;
  };
  return { ...site, sender, guid, receive };
}

test('a view reaches the display that it was sent to, which its sender then hears', async () => {
  const { depot, sender, receive } = await startDisplay();
  const [targets] = await resultsOf<[KZWEB2.VideoPushTarget[]]>((callback) =>
    sender.getTargets(callback, [depot]),
  );
  // Kim is registered too, but the list leaves out the client that asks.
  expect(targets).toMatchObject([{ name: 'Wall', servers: [depot], capabilities: [0], maxPanels: 16 }]);

  const items = [new KZWEB2.ViewSlotItem(`${cameraIds.mainGate}`, depot, KZWEB2.Camera, 2)];
  const message = new KZWEB2.VideoPushMessage(targets[0], '', new KZWEB2.View('', null, items, 4));
  await resultsOf((callback) => sender.sendMessage(callback, message));
  // The order matters here: the message is pending until the display has fetched it, and only then
  // does the status turn to sent.
  expect(await resultsOf((callback) => message.getStatus(callback))).toMatchObject([{ status: 'Pending' }]);

  // A layout given as the number 4 arrives as a grid of two by two panels.
  const layoutInfo = { width: 2, height: 2, length: 4 };
  expect(await receive()).toMatchObject([
    { type: 1, sender: 'Kim', target: { name: 'Wall' }, content: { layout: 4, items, layoutInfo } },
  ]);
  expect(await resultsOf((callback) => message.getStatus(callback))).toEqual([
    new KZWEB2.VideoPushMessageStatus('Sent', [depot]),
  ]);
});

/**
 * These are well-formed, so that each row below fails for its own damage alone. A row without
 * `items` expects one item to be left.
 */
const item = { id: `${cameraIds.mainGate}`, server: '2', type: 1, slot: 0 };
const many = (count: number) => Array.from({ length: count }, () => item);
const slot = { x: 0, y: 0, width: 1, height: 1 };
const grid = { width: 1, height: 1, length: 1, slots: [slot] };

// Numbers that are too large are cut down or their item is dropped: a billion panels become 1, and
// 5000 items become 1000. The `constructor` row guards against finding a kind among the properties
// that objects inherit. An id whose `toString` is no function would throw when turned into text.
// In a grid one column wide, only `x: 0` fits, so `x: 1` is refused.
test.each([
  { damage: 'a billion panels', content: { layout: 1e9, items: [item] }, layout: 1 },
  {
    damage: 'a panel in a slot of a billion',
    content: { layout: 4, items: [{ ...item, slot: 1e9 }] },
    layout: 4,
    items: 0,
  },
  { damage: 'thousands of items', content: { layout: 4, items: many(5000) }, layout: 4, items: 1000 },
  {
    damage: 'a kind that every object has',
    content: { layout: 1, items: [{ ...item, type: 'constructor' }] },
    layout: 1,
  },
  {
    damage: 'items that are none',
    content: { layout: 1, items: [null, 5, { id: { toString: 1 }, slot: 0 }] },
    layout: 1,
    items: 0,
  },
  {
    damage: 'a grid of a billion columns',
    content: { layout: 1, layout_info: { ...grid, width: 1e9 } },
    layout: 1,
    items: 0,
  },
  {
    damage: 'a panel outside of its grid',
    content: { layout: 1, layout_info: { ...grid, slots: [{ ...slot, x: 1 }] } },
    layout: 1,
    items: 0,
  },
])('a pushed view with $damage asks for nothing that cannot be drawn', async (given) => {
  const { demo, guid, receive } = await startDisplay();
  await demo.pushTo(guid, { type: VideoPushMessageTypes.liveViews, sender: 'Kim', content: given.content });

  const [message] = await receive();

  const view = message?.content;
  // This also catches a message that never came, and narrows the type for the checks below.
  if (!(view instanceof KZWEB2.View)) throw new Error('A view was expected.');
  expect(view).toMatchObject({ layout: given.layout, layoutInfo: null });
  expect(view.items).toHaveLength(given.items ?? 1);
  expect(view.items.every(({ type }) => type === null || type === KZWEB2.Camera)).toBe(true);
});

test('an event that cannot be read costs none of those beside it', async () => {
  const { demo, guid, receive } = await startDisplay();
  const push = (type: number, content: unknown) => demo.pushTo(guid, { type, sender: 'Kim', content });
  // This one is left out altogether, so four pushes give three messages. Of the settings only the
  // readable entry stays, and a tour survives views that are no list.
  await push(VideoPushMessageTypes.liveViews, 'no view');
  await push(VideoPushMessageTypes.displaySettings, [VideoPushDisplaySettings.fullScreen, null, 'x']);
  await push(VideoPushMessageTypes.liveTours, { name: 'Round', folders: ['', 'Site', 'Yard'], views: 5 });
  await push(9, { new: 'kind' });

  const [settings, tour, unknown, ...others] = await receive();

  expect(others).toEqual([]);
  expect(settings).toMatchObject({ type: 0, content: [0] });
  // The path becomes a chain of folders numbered by position, each the child of the one before.
  // The tour lies in the last.
  const folders = [
    new KZWEB2.TourFolder('0', '', '0'),
    new KZWEB2.TourFolder('1', 'Site', '0'),
    new KZWEB2.TourFolder('2', 'Yard', '1'),
  ];
  expect(tour).toMatchObject({
    type: 2,
    content: { name: 'Round', folder: folders[2] },
    tourFolders: folders,
  });
  // A message of an unknown type is still delivered, but its content is emptied.
  expect(unknown).toMatchObject({ type: 9, content: '' });
});

test('what has no GUID or no recorder is not sent', async () => {
  const { demo, depot, sender } = await startDisplay();
  // Registering has made requests of its own. They are cleared so that the last check sees only
  // what the refused calls would have sent.
  await demo.forgetRequests();
  const nobody = new KZWEB2.VideoPush();
  const toNowhere = new KZWEB2.VideoPushMessage(new KZWEB2.VideoPushTarget('T1'), '', [0]);
  const noGuid = [new KZWEB2.ResponseStatus(false, 'GUID not specified for client.')];
  expect(await answerOf((callback) => nobody.sendMessage(callback, toNowhere))).toEqual(noGuid);
  expect(await answerOf((callback) => nobody.checkMessages(callback, [depot]))).toEqual(noGuid);
  // Kim has a GUID and so passes the first check, but the target names no recorder.
  expect(await answerOf((callback) => sender.sendMessage(callback, toNowhere))).toEqual([
    new KZWEB2.ResponseStatus(false, 'No servers match the push target.'),
  ]);
  expect(await demo.requests()).toEqual([]);
});

test('a target that was registered while the targets were on their way is this client itself', async () => {
  const { demo, depot, sender } = await startDisplay();
  const { guid } = sender;
  // It has Kim's GUID but not yet the id by which the web service lists this client.
  const anew = new KZWEB2.VideoPush(guid);
  await demo.hold({ path: urls.videopush, method: 'GET' });
  // Not awaited, since the answer is held back until the release below. Registering meanwhile
  // tells the client its id, and the list must be filtered by that one; with the empty id from the
  // time of asking, Kim would appear beside Wall.
  const targets = resultsOf<[KZWEB2.VideoPushTarget[]]>((callback) => anew.getTargets(callback, [depot]));
  await resultsOf((callback) => anew.updateClient(callback, [depot], 'Kim', [], 4));
  await demo.release({ path: urls.videopush, method: 'GET' });
  expect(await targets).toMatchObject([[{ name: 'Wall' }]]);
});
