import type { DemoService } from '../../demo/DemoService';
import { cameraIds } from '../../demo/site/depot/cameras';
import type { ListName } from '../../demo/steering';
import type { Titled } from '../healing/Case';
import { type ClientName, type clients, DEPOT, OLD_MILL } from '../healing/clients';

type PageOf<Name extends ClientName> = keyof (typeof clients)[Name]['pages'];

/** The pages of each client that show something, the one that lists it first. */
type Places = { [Name in ClientName]?: readonly PageOf<Name>[] };

/** Something that others do to the site while a page is open. */
type Change = {
  places: Places;
  /** Before the client starts. */
  prepare?(demo: DemoService): void;
  make(demo: DemoService): void;
};

/** A change, and a page that is open meanwhile. */
export type AgingCase = Titled & { moment: { page: string } } & Omit<Change, 'places'> & {
    /** The other pages that show what has changed. */
    others: readonly string[];
  };

/** One item of each list, which is in sight without a scroll. */
const items: readonly { list: ListName; name: string; places: Places }[] = [
  { list: 'views', name: 'Everything', places: { mobile: ['Views'], browser: ['Views'] } },
  { list: 'tours', name: 'Quick Look', places: { mobile: ['Tours'] } },
  { list: 'groups', name: 'Office', places: { mobile: ['Groups'], browser: ['Groups'] } },
  {
    list: 'audioDevices',
    name: 'Yard Microphone',
    places: { mobile: ['Audio Devices', 'Groups'], browser: ['Live', 'Search'] },
  },
  { list: 'triggers', name: 'Siren', places: { mobile: ['Soft Triggers'] } },
  { list: 'profiles', name: 'Deliveries', places: { mobile: ['Events'] } },
  { list: 'maps', name: 'Yard', places: { browser: ['Maps'] } },
  { list: 'sensors', name: 'Dock Door 2', places: { mobile: ['Doors'] } },
  {
    list: 'cameras',
    name: 'Main Gate',
    places: {
      mobile: ['Cameras', 'Live', 'Search', 'Groups'],
      browser: ['Live', 'Groups', 'Search', 'IP Cameras'],
    },
  },
];

const itemChanges = items.flatMap(({ list, name, places }): [string, Change][] => [
  [
    `one of the ${list} is renamed`,
    { places, make: (demo) => demo.changeItem(DEPOT, list, name, { name: 'Renamed' }) },
  ],
  [`one of the ${list} is deleted`, { places, make: (demo) => demo.deleteItem(DEPOT, list, name) }],
  [`one more of the ${list}`, { places, make: (demo) => demo.addItem(DEPOT, list, 'Added', name) }],
]);

const wherePlayed: Places = { mobile: ['Live', 'Cameras'], browser: ['Live'] };

const changes: Readonly<Record<string, Change>> = {
  // If this makes a difference, the others prove nothing.
  'nothing at all': {
    places: {
      mobile: ['Live', 'Cameras', 'Search', 'Views', 'Tours', 'Groups', 'Audio Devices', 'Doors', 'Servers'],
      browser: ['Live', 'Groups', 'Maps', 'Views', 'Search', 'Systems', 'System', 'IP Cameras'],
    },
    make() {},
  },
  ...Object.fromEntries(itemChanges),
  'a recorder is renamed': {
    places: {
      mobile: ['Servers', 'Cameras', 'Doors'],
      browser: ['Systems', 'Live', 'Search', 'System'],
    },
    make: (demo) => demo.renameRecorder(DEPOT, 'Renamed'),
  },
  'a recorder is removed': {
    places: { mobile: ['Servers', 'Live', 'Audio Devices'], browser: ['Systems', 'Live', 'Search'] },
    make: (demo) => demo.removeRecorder(OLD_MILL),
  },
  'one more recorder': {
    places: { mobile: ['Servers', 'Cameras', 'Views'], browser: ['Systems', 'Live', 'Search'] },
    make: (demo) => demo.addRecorder('warehouse'),
  },
  'a camera has its first video': {
    places: wherePlayed,
    prepare: (demo) => demo.changeItem(DEPOT, 'cameras', 'Main Gate', { hasNoVideo: true }),
    make: (demo) => demo.setCameraStatus(DEPOT, cameraIds.mainGate, { motion: false, loss: false }),
  },
  'a camera loses its video': {
    places: wherePlayed,
    make: (demo) => demo.setCameraStatus(DEPOT, cameraIds.mainGate, { motion: false, loss: true }),
  },
};

/** Each change, while the page is open that lists what changes, and while the live page is. */
export const createAgingCases = (client: ClientName): AgingCase[] =>
  Object.entries(changes).flatMap(([name, { places, ...change }]) => {
    const pages: readonly string[] = places[client] ?? [];
    const leftOpen = pages.filter((page, index) => index === 0 || page === 'Live');
    return leftOpen.map((page) => ({
      ...change,
      client,
      name,
      moment: { page },
      others: pages.filter((other) => other !== page),
    }));
  });
