import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished } from 'vitest';
import type { DemoOptions } from '../../demo/steering';
import { record } from '../../www/scripts/advanced/address/testing/record';
import { publish } from '../../www/scripts/advanced/core/bus';
import type { MessageName } from '../../www/scripts/advanced/core/messages';
import { mode } from '../../www/scripts/advanced/core/types';
import { PanelManager } from '../../www/scripts/advanced/panels/PanelManager';
import { recordedTenMinutes } from '../../www/scripts/advanced/panels/testing/recordedTenMinutes';
import { SearchRun } from '../../www/scripts/advanced/search/run/SearchRun';
import { SearchModeToggle } from '../../www/scripts/advanced/search/SearchModeToggle';
import { ThumbnailFrames } from '../../www/scripts/advanced/search/ThumbnailFrames';
import { state } from '../../www/scripts/advanced/state/state';
import { logOut } from '../../www/scripts/advanced/systems/logOut';
import { StateManager } from '../../www/scripts/advanced/systems/StateManager';
import { startDemoSystems } from '../../www/scripts/advanced/systems/testing/startDemoSystems';
import * as KZWEB2 from '../../www/scripts/api-v2';
import { resultsOf } from './answerOf';

const { urls } = KZWEB2;

/** Holds the panels. */
export const container = document.createElement('div');
document.body.append(container);
new StateManager();
new PanelManager({ container });
new SearchModeToggle({
  timeline: document.createElement('button'),
  thumbnail: document.createElement('button'),
});
new ThumbnailFrames();
new SearchRun();

/** The ten minutes that are searched. */
export const recorded = recordedTenMinutes();

type Options = Pick<DemoOptions, 'recorders'>;

/** A system in search mode, with its cameras; what was searched of it ends with the test. */
export async function startSearching(options: Options = {}) {
  const { demo, first: system, second } = await startDemoSystems({ recorders: ['testRoom'], ...options });
  const { server } = system;
  const [cameras] = await resultsOf<[KZWEB2.Camera[]]>((callback) => server.getCameras(callback));
  const after = (seconds: number) => new Date(recorded.start.getTime() + seconds * 1000);
  publish('modeChange', mode.search);
  onTestFinished(() => {
    logOut(system);
    publish('modeChange', mode.configuration);
  });

  const seen = record(
    'searchCreated',
    'searchTimeUpdated',
    'searchMetadataRetrieved',
    'thumbnailSearchCreated',
    'updatePlayStateDisplay',
  );
  const last = (name: MessageName) => seen.findLast(([of]) => of === name)?.slice(1);
  const search = (searched = cameras.slice(0, 2)) =>
    publish('retrieveSearchMetadata', server, searched, [], after(0), after(600), false);
  /** Waits until the search rests somewhere, so many seconds after the start of the range. */
  const restAt = (seconds: number) =>
    expect
      .poll(() => [last('updatePlayStateDisplay')?.[0], last('searchTimeUpdated')?.[0]])
      .toEqual(['Paused', after(seconds)]);
  /** The sessions that the page has ended, in their order. */
  const listEnded = async () =>
    (await demo.requests(urls.logout)).flatMap(({ query }) => new Map(query).get('s') ?? []);
  /** The speeds that the page has asked for. */
  const listSpeeds = async () =>
    (await demo.requests())
      .filter(({ path }) => path.startsWith(`${urls.speed}/`))
      .map(({ path }) => path.slice(urls.speed.length + 1));
  return { demo, system, second, server, cameras, after, seen, last, search, restAt, listEnded, listSpeeds };
}

/** What the panels show. */
export const held = () => state.currentPanelItems.items.filter((item) => item !== -1);

/** Looks at something while all that has failed is asked for at once. */
export const hurryUntil =
  <Seen>(look: () => Seen) =>
  () => {
    hurry();
    return look();
  };
