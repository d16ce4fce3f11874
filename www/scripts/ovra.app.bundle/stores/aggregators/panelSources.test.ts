/*
 * Checks which candidates a panel gets for live and recorded video, in which order, and with which
 * addresses and time ranges. `connect` builds a web service, a recorder and cameras by hand, and
 * the rest of the input goes through actions into the stores that `getLiveSources`,
 * `getRecordedSources` and `getRecordingKey` read. The version, the session and the search
 * therefore have to be set before the sources are asked for.
 */
import type { Source } from '@brinmoor/renderer';
import { expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { showSearch } from '../../../../../test/browser/showSearch';
import * as KZWEB2 from '../../../api-v2';
import SearchActions from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { type MetadataEvent, MetadataItem, MetadataItemType } from '../../libs/search/Metadata';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { ArchiveTargetType } from '../../types/ArchiveTarget';
import { Camera } from '../../types/Camera';
import PanelStore from '../PanelStore';
import { getLiveSources, getRecordedSources, getRecordingKey } from './panelSources';

const { jpeg, transcodedJpeg, h264 } = KZWEB2.cameraFormats;
const ALL = [jpeg, transcodedJpeg, h264];

type Fields = Partial<Pick<KZWEB2.Camera, 'frameRate' | 'formats' | 'resolution'>>;

/** A recorder behind a web service of this version. */
function connect(version = '24.9.1.0', url = 'https://gate.example/') {
  const service = addService(url);
  const current = new KZWEB2.ServiceVersion(...version.split('.').map(Number));
  ServiceActions.setVersion(service, current, current);
  const server = new KZWEB2.Server(service, 'Gate', '1');
  // The session id comes back as `s=0x2a` in the addresses. The hardware address is needed for
  // `ArchiveCamera.fromCamera` to return a copy, and appears as `00163e` in the address of the
  // cloud clips.
  Object.assign(server, { sessionId: '0x2a', macAddress: '00-16-3E' });
  const createCamera = (id: number, fields: Fields = {}, children: readonly Camera[] = []) =>
    new Camera(
      Object.assign(new KZWEB2.Camera(server, id), { frameRate: 15, formats: ALL, ...fields }),
      children,
    );
  return { server, createCamera };
}

/**
 * Gives one id for each candidate, not for each camera, so a camera with two ways to play it is
 * listed twice.
 */
const getShownIds = (camera: Camera) =>
  getLiveSources(camera, 5).map(({ src }) => src.match(/camera=(\d+)/)?.[1]);
const keysOf = (sources: readonly Source[]) => sources.map(({ key }) => key);

test.each([
  { version: '24.9.1.0', sockets: ['websocket-jpeg', 'websocket-transcoded-jpeg', 'websocket-h264'] },
  { version: '20.3.99.0', sockets: ['websocket-h264'] },
  { version: '19.4.0.0', sockets: [] },
])('version $version offers polling and the sockets $sockets', ({ version, sockets }) => {
  const { createCamera } = connect(version);
  const polled = ['http-polling-jpeg', 'http-polling-transcoded-jpeg'];
  expect(keysOf(getLiveSources(createCamera(7), 5))).toEqual([...polled, ...sockets]);
});

test('a web view that can play no H.264 stream is offered none', () => {
  // `hasMediaSource` is content with either class, so both have to go. The descriptors are kept to
  // put the classes back for later tests; a class that this browser lacks has none, and is skipped
  // then.
  const players = ['MediaSource', 'ManagedMediaSource'].map((name) => {
    const player = Object.getOwnPropertyDescriptor(window, name);
    Reflect.deleteProperty(window, name);
    return { name, player };
  });
  onTestFinished(() => {
    for (const { name, player } of players) if (player) Object.defineProperty(window, name, player);
  });
  const { createCamera } = connect();
  expect(getLiveSources(createCamera(7, { formats: [h264] }), 5)).toEqual([]);
});

test('the addresses are those that the web service knows, and a camera without a size asks for none', () => {
  const { createCamera } = connect();
  const size = new KZWEB2.CameraResolution(640, 360);
  const camera = createCamera(7, { frameRate: -1, resolution: size });
  const stream = encodeURIComponent(PanelStore.getStreamIdPrefix() + camera.key);
  const address = `gate.example/video.web?stream=${stream}&s=0x2a&camera=7&format=`;
  // Makes sure that the id holds characters that need escaping, here a slash and a bar. Otherwise
  // the comparison below would pass with an unescaped id too.
  expect(stream).toMatch(/%2F.*%7C7$/);
  // The requested quality of 5 reaches the transcoded candidates alone, and the others report 10.
  // Of the two transcoded ones, the socket asks for the size and polling does not.
  expect(getLiveSources(camera, 5).map(({ src, quality }) => `${quality} ${src}`)).toEqual([
    `10 https://${address}${jpeg}`,
    `5 https://${address}${transcodedJpeg}&q=5`,
    `10 wss://${address}${jpeg}`,
    `5 wss://${address}${transcodedJpeg}&q=5&w=640&h=360`,
    `10 wss://${address}${h264}`,
  ]);
  // A frame rate of -1 is passed on as 1 for live video.
  expect(getLiveSources(camera, 5)[0]).toMatchObject({
    fps: 1,
    width: 640,
    height: 360,
    userdata: camera.source,
  });

  // The socket follows polling, so the last candidate is the one that would carry `w` and `h` if
  // the size were known.
  const [unsized] = getLiveSources(createCamera(8, { formats: [transcodedJpeg] }), 5).slice(-1);
  expect(unsized?.src).toMatch(/&q=5$/);
  expect(unsized).not.toHaveProperty('width');
});

test('a camera comes before its further streams, and a cloud copy has nothing live', () => {
  const { server, createCamera } = connect();
  const grandchild = createCamera(9, { formats: [h264] });
  const children = [
    createCamera(8, { formats: [h264] }, [grandchild]),
    createCamera(10, { formats: [jpeg] }),
  ];
  const copy = ArchiveCamera.fromCamera(new KZWEB2.Camera(server, 7), { id: 1 });
  if (!copy) throw new Error('The recorder has a hardware address.');
  // Children are walked depth first, so 9 follows its parent 8 before 10 has its turn. Camera 10
  // appears twice because JPEG comes by polling and by socket, while H.264 has one candidate.
  expect(getShownIds(createCamera(7, { formats: [h264] }, children))).toEqual(['7', '8', '9', '10', '10']);
  expect(getShownIds(new Camera(copy))).toEqual([]);
});

test('a camera that is named alone brings the further streams of its device, but not the other way round', () => {
  const { server } = connect();
  const createStream = (id: number) =>
    Object.assign(new KZWEB2.Camera(server, id), { formats: [h264], parentId: 7, disabled: id === 9 });
  const [large, small, off] = [createStream(7), createStream(8), createStream(9)];
  // The cameras made below have no children of their own, so 8 can join 7 only through the
  // siblings in `CameraStore`. Stream 9 is left out because it is disabled.
  ServerActions.fetchCamerasSuccess(server, [large, small, off]);
  // With the id 10 the clone is not the main stream, so `getFurtherStreams` returns nothing for it
  // and it stands alone, as 8 does.
  const view = Object.assign(large.cloneCamera(), { id: 10 });
  expect([large, small, view].map((source) => getShownIds(new Camera(source)))).toEqual([
    ['7', '8'],
    ['8'],
    ['10'],
  ]);
});

test('a panel keeps its recording until something changes that this is played from', () => {
  const { server, createCamera } = connect();
  // Each call builds a new camera, so equal keys show that the text depends on the values and not
  // on the object.
  const key = (fields?: Fields, quality = 5) => getRecordingKey(createCamera(7, fields), quality);
  const first = key();
  expect(key()).toBe(first);
  expect(key({ frameRate: 5 })).not.toBe(first);
  expect(key({ formats: [] })).not.toBe(first); // such as before the recorder has told them
  expect(key({ resolution: new KZWEB2.CameraResolution(640, 360) })).not.toBe(first);
  expect(key({}, 6)).not.toBe(first);
  server.sessionId = '0x2b';
  expect(key()).not.toBe(first);
});

/**
 * Months count from 0 in `Date.UTC`, so 11 is December.
 */
const at = (minute: number) => new Date(Date.UTC(2025, 11, 4, 12, minute));

/** What a search has found of a camera: the minutes in which something was recorded. */
const foundOf = (source: Camera, events: readonly Partial<MetadataEvent>[]) =>
  new MetadataItem(
    source,
    MetadataItemType.video,
    events.map((event) => ({ source, start: at(1), end: at(2), types: [], isAvailable: true, ...event })),
  );

test.each([
  { version: '24.9.1.0', path: 'video.web/search', quality: 10 },
  { version: '9.6.0.0', path: 'video.web', quality: undefined },
])('version $version plays what was recorded from $path', ({ version, path, quality }) => {
  const { createCamera } = connect(version);
  // Nothing was found for the child 8, so it adds no candidate although it has formats to offer.
  const camera = createCamera(7, {}, [createCamera(8)]);
  // The search id is read from `SearchStore`, which outlives the test, hence the clean-up on the
  // next line.
  SearchActions.setSearch(Object.assign(new KZWEB2.Search(), { searchId: '31' }));
  onTestFinished(() => SearchActions.clearSearch());
  const address = `https://gate.example/${path}?s=0x2a&search_id=31&camera=7&format=`;
  const sources = getRecordedSources(camera, 5, foundOf(camera, [{}, { start: at(4), end: at(5) }]));
  expect(sources.map(({ src }) => src)).toEqual([address + jpeg, address + transcodedJpeg]);
  expect(sources.map((source) => source.quality)).toEqual([quality, 5]);
  expect(sources[0]?.ranges).toEqual([
    { start: at(1), end: at(2) },
    { start: at(4), end: at(5) },
  ]);
});

test('a digital-PTZ view gives way to the copy in the cloud only where the recorder has nothing', () => {
  const { server, createCamera } = connect();
  const copy = ArchiveCamera.fromCamera(new KZWEB2.Camera(server, 7), { id: 1 });
  if (!copy) throw new Error('The recorder has a hardware address.');
  const inCloud = new Camera(copy);
  const camera = createCamera(7, {}, [inCloud]);
  // The view has no children, so the clips reach it as substitutes. That matters because
  // `getRecordedSources` cuts substitutes back to what the recorder lacks, but leaves the clips of
  // a child whole.
  const view = Object.assign(new KZWEB2.Camera(server, 9001), {
    formats: [jpeg],
    sourceCamera: camera.source,
  });
  const search = { enabled: true, address: 'https://gateway.cloud.example', username: '', password: '' };
  const target = { id: 1, serverKey: '', type: ArchiveTargetType.cloud, enabled: true, config: { search } };
  showSearch({ items: [camera], start: at(0), end: at(9), archiveTarget: target });
  // The recorder has minutes 2 to 3 and 5 to 9. Clip `a`, from 1 to 6, keeps 1 to 2 and 3 to 5,
  // while clip `b`, from 7 to 8, is covered entirely and vanishes.
  const found = foundOf(camera, [
    { start: at(2), end: at(3) },
    { start: at(5), end: at(9) },
    { source: inCloud, svClipId: 'a', start: at(1), end: at(6) },
    { source: inCloud, svClipId: 'b', start: at(7), end: at(8) },
  ]);
  // Both pieces of clip `a` keep the start of the whole clip, even the one that begins after
  // minute 3.
  const clip = { clipStart: at(1), xSvClipId: 'a' };
  // The pieces stop one millisecond short of the recorder's spans, so that no moment belongs to
  // both.
  const beside = (time: Date, by: number) => new Date(time.getTime() + by);
  expect(getRecordedSources(new Camera(view), 5, found).map(({ key, ranges }) => [key, ranges])).toEqual([
    ['http-polling-jpeg', [2, 5].map((start) => ({ start: at(start), end: at(start === 2 ? 3 : 9) }))],
    [
      'cloud-drive-mp4',
      [
        { ...clip, start: at(1), end: beside(at(2), -1) },
        { ...clip, start: beside(at(3), 1), end: beside(at(5), -1) },
      ],
    ],
  ]);
});

test('the cloud has the clips that can be played, in the order of time, beside its search service', () => {
  const { server, createCamera } = connect();
  const copy = ArchiveCamera.fromCamera(Object.assign(new KZWEB2.Camera(server, 7), { frameRate: -1 }), {
    id: 1,
  });
  if (!copy) throw new Error('The recorder has a hardware address.');
  const camera = createCamera(7, {}, [new Camera(copy)]);
  // Two of the four drop out: `gone` is not available, and the empty one has no clip id. The other
  // two are given out of order to show that they get sorted.
  const found = foundOf(new Camera(copy), [
    { svClipId: 'late', start: at(8), end: at(9) },
    { svClipId: 'gone', isAvailable: false },
    {},
    { svClipId: 'early' },
  ]);
  // No archive target has been chosen yet, so there is no address to play from and the clips found
  // are not offered.
  expect(getRecordedSources(camera, 5, found)).toEqual([]);

  // The expected address keeps the domain and the port, but has `archive` in place of `gateway`
  // and a path of its own.
  const address = 'https://gateway.cloud.example:8443/gateway/v1';
  const search = { enabled: true, address, username: '', password: '' };
  const target = { id: 1, serverKey: '', type: ArchiveTargetType.cloud, enabled: true, config: { search } };
  showSearch({ items: [camera], start: at(0), end: at(9), archiveTarget: target });
  // The copy is a child of the camera here, so its clips come whole and without `clipStart`. The
  // camera itself adds nothing, as no span of its own was found.
  expect(getRecordedSources(camera, 5, found)).toEqual([
    {
      key: 'cloud-drive-mp4',
      type: 'application/x-kzsv-MP4',
      src: 'https://archive.cloud.example:8443/camera/00163e_7/getbyid',
      fps: -1,
      ranges: [
        { start: at(1), end: at(2), xSvClipId: 'early' },
        { start: at(8), end: at(9), xSvClipId: 'late' },
      ],
    },
  ]);
});
