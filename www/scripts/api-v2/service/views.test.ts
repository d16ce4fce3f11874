import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;
const root = { id: 0, folders: null };

test('folders come as a list, each before its sub-folders', async () => {
  const { demo, service, gate } = await startRecorders();
  const folder = (id: number, folders: object | null = null) => ({ id, folders });
  const Folders = folder(0, { Site: folder(5, { Yard: folder(6) }), Night: folder(7, { Yard: folder(8) }) });
  await demo.answer(urls.getViewList, { body: { Folders, Views: [] } });

  const [, , folders] = await answerOf((callback) => service.getViews(callback, gate));

  expect(folders).toEqual([
    new KZWEB2.ViewFolder(0, '', 0),
    new KZWEB2.ViewFolder(5, 'Site', 0),
    new KZWEB2.ViewFolder(6, 'Yard', 5),
    new KZWEB2.ViewFolder(7, 'Night', 0),
    new KZWEB2.ViewFolder(8, 'Yard', 7),
  ]);
});

test('a view says what each panel shows, and of which recorder', async () => {
  const { demo, service, gate, warehouse } = await startRecorders();
  const view = {
    id: 'v1',
    name: 'Entrance',
    folder: '0',
    layout: 2,
    order: 3,
    layout_info: {
      name: 'Pair',
      width: 2,
      height: 1,
      length: 2,
      slots: [{ x: 1, y: 0, width: 1, height: 1 }],
    },
    items: [
      { id: '771', server: 2, type: 1, slot: 1, digitalPtzType: 'dewarp' },
      { id: '10', server: 1, type: 4, slot: 0 },
      { id: '5', server: 9, type: 5, slot: 0 },
    ],
    audioInput: { id: '3', server: 1 },
  };
  await demo.answer(urls.getViewList, { body: { Folders: root, Views: [view, { ...view, folder: 44 }] } });

  const [, views] = await answerOf((callback) => service.getViews(callback, [gate, warehouse]));

  const items = [
    new KZWEB2.ViewSlotItem('771', warehouse, KZWEB2.Camera, 1, 'dewarp'),
    new KZWEB2.ViewSlotItem('10', gate, KZWEB2.Map, 0),
    new KZWEB2.ViewSlotItem('5', null, null, 0),
  ];
  const layout = new KZWEB2.Layout('Pair', 2, 1, 2, [new KZWEB2.LayoutSlot(0, 1, 1, 1)]);
  const microphone = new KZWEB2.ViewAudioInputInfo('3', gate);
  const viewIn = (folder: KZWEB2.ViewFolder | null) =>
    new KZWEB2.View('Entrance', folder, items, 2, layout, 3, microphone, '', 'v1');
  expect(views).toEqual([viewIn(new KZWEB2.ViewFolder(0, '', 0)), viewIn(null)]);
  const [first] = views as KZWEB2.View[];
  expect(first?.items.map(({ serverId }) => serverId)).toEqual(['2', '1', '9', '1']); // 9 wasn't asked
  const [request] = await demo.requests(urls.getViewList);
  expect(request?.query).toEqual([
    ['s', '0x1f'],
    ['s', '0xc'],
  ]);
});

test('a view of an older web service lists a camera or nothing for each panel', async () => {
  const { demo, service, gate, warehouse } = await startRecorders();
  const cameras = [null, { camera: '771', server: 1, digitalPtzType: null }, null];
  // Session 0xc, in decimal.
  const view = { name: 'Old', folder: 0, layout: 3, cameras, audioInput: { id: '3', server: '12' } };
  await demo.answer(urls.getViewList, { body: { Folders: root, Views: [view] } });

  const [, views] = await answerOf((callback) => service.getViews(callback, [gate, warehouse]));

  const panels = [null, new KZWEB2.ViewCameraInfo('771', gate), null];
  const microphone = new KZWEB2.ViewAudioInputInfo('3', warehouse);
  expect(views).toMatchObject([{ name: 'Old', id: '', cameras: panels, audioInput: microphone }]);
});

test.each([
  { server: '31', recorder: 'Warehouse' }, // its id, and the session of the first one too
  { server: '12', recorder: 'Warehouse' },
  { server: '2106100760261321761', recorder: 'Yard' }, // larger than a number holds exactly
  { server: '0x1f', recorder: 'North Gate' },
  { server: '0x99', recorder: undefined },
])('the recorder $server of a camera or a microphone is $recorder', async ({ server, recorder }) => {
  const { demo, service, gate } = await startRecorders();
  const warehouse = new KZWEB2.Server(service, 'Warehouse', '31', true, '0xc');
  const yard = new KZWEB2.Server(service, 'Yard', '32', true, '0x1d3a5f7b9c8e6421');
  const audioInput = { id: '3', server };
  const Views = [
    { items: [{ id: '771', server, type: 1, slot: 0 }], audioInput },
    { cameras: [{ camera: '771', server }], audioInput },
  ];
  await demo.answer(urls.getViewList, { body: { Folders: root, Views } });

  const [, views = []] = await answerOf<[unknown, KZWEB2.View[]?, unknown?]>((callback) =>
    KZWEB2.getViews(callback, [gate, warehouse, yard]),
  );

  const named = views.flatMap(({ items }) => items.map(({ serverInstance }) => serverInstance?.name));
  expect(named).toEqual([recorder, recorder, recorder, recorder]);
});

test('an empty list of views beside a refusal is none', async () => {
  const { demo, service, gate } = await startRecorders();
  const body = { success: false, errorText: 'Busy', Folders: root, Views: [] };
  await demo.answer(urls.getViewList, { body });
  const answer = await answerOf((callback) => service.getViews(callback, gate));
  expect(answer).toEqual([new KZWEB2.ResponseStatus(false, 'Busy')]);
});

test('views are asked of the web service of the first recorder, and there has to be one', async () => {
  const { demo, gate } = await startRecorders();
  await answerOf((callback) => new KZWEB2.Service('http://elsewhere.test').getViews(callback, gate));
  expect(await demo.requests(urls.getViewList)).toHaveLength(1);
  expect(await answerOf((callback) => KZWEB2.getViews(callback, []))).toEqual([
    new KZWEB2.ResponseStatus(false, 'No servers defined'),
  ]);
});

test('views without a log-in need the resource key of a web service that lies on another site', async () => {
  const { demo, service, gate } = await startRecorders();
  service.ignoreXss = false;
  gate.loginRequired = false;
  await demo.answer(urls.getViewList, { body: { Folders: root, Views: [] } });

  expect(() => service.getViews(() => {}, gate)).toThrow('CSRF enforced, passthrough will not work.');
  service.setResourceKey('K-1');
  await answerOf((callback) => service.getViews(callback, gate));

  const requests = await demo.requests(urls.getViewList);
  expect(requests).toHaveLength(1);
  expect(requests[0]?.query).toContainEqual(['key', 'K-1']);
});
