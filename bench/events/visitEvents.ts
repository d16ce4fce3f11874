import type { RecorderName } from '../../demo/steering';
import { Visit } from '../lists/Visit';
import { readProbe } from '../start/Installation';
import { type StoredView, storeDocuments, storeSite } from '../storeSite';
import { createProfile, type NewLink, PROFILE } from './createProfile';

/** The recorder of sixteen cameras that all events come from. */
export const TEST_ROOM = 20;

/** What stands on the live page while no event does. */
export const EMPTY_VIEW: StoredView = { name: '1x1', size: 1, items: [] };

/** This device as a display. */
export const DISPLAY = 'bench-display';

/** The documents of a user who runs the profile, who receives what others push, or both. */
export const storeReceiving = ({ events = false, display = false }): string =>
  storeDocuments({
    ...(events && { eventMonitoring: { activeProfileName: PROFILE, playing: true } }),
    ...(display && { videoPush: { name: 'Wall', guid: DISPLAY, receive: true } }),
  });

export type EventVisit = {
  visit: Visit;
  /** Of the profile's links. */
  guids: readonly string[];
  /** Lets something happen that triggers a link: each number is another event. */
  trigger(link: number, number: number): void;
};

type Options = {
  links: readonly NewLink[];
  view?: StoredView;
  display?: boolean;
  /** Files of `bench/pages/` that run before the page's own. */
  probes?: readonly string[];
  recorders?: readonly RecorderName[];
};

/** Runs a profile on a phone, and gives that to `measure` once the application is at rest. */
export const visitEvents = <Result>(
  application: string,
  { links, view = EMPTY_VIEW, display, probes = [], recorders = ['testRoom'] }: Options,
  measure: (visit: EventVisit) => Promise<Result>,
): Promise<Result> =>
  Visit.use(recorders, async (visit) => {
    const { demo } = visit.installation;
    const guids = await createProfile(demo, TEST_ROOM, links);
    for (const probe of probes) await visit.page.addInitScript(await readProbe(probe));
    await visit.page.addInitScript(storeSite(demo.url, view));
    await visit.page.addInitScript(storeReceiving({ events: true, display }));
    await visit.start(application);
    const trigger = (link: number, number: number) => {
      const camera = 1 + (number % 16);
      demo.triggerLink(TEST_ROOM, guids[link] ?? '', camera, `${number}`);
    };
    return measure({ visit, guids, trigger });
  });
