/*
 * Builds the submenu for replays, with one branch for the panel's own camera and one for the
 * systems in the layout. Both end in the same message: the video names the panel, the layout names
 * the server. The time range is worked out only when an entry is chosen.
 */
import { formatString } from '@brinmoor/localization/formatString';
import type { Server } from '../../../api-v2/Server';
import { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import type { TimeRange } from '../../core/messages';
import { _ } from '../../core/texts';
import { mode, quickReplay } from '../../core/types';
import type { MenuEntry } from '../../kit/menu/entries';
import { may } from '../../state/rights';
import { getSystemTime } from '../../systems/systemClocks';
import type { MenuFacts } from './MenuFacts';

const MINUTES = [5, 15, 30, 60];

/** Replays the panel's camera, or all that the layout shows of a system, in a window of its own. */
export function quickReplayEntries(
  { panel, items, ...facts }: MenuFacts,
  camera: Camera,
  highlight: (panels: readonly number[]) => void,
): MenuEntry[] {
  if (facts.mode === mode.search || !may('replay', camera)) return [];

  const shown = items.filter((item) => item instanceof Camera).map(({ server }) => server);
  // Keeps one server for each id, in the order of first appearance: cameras of the systems 1, 2, 1
  // give the systems 1 and 2.
  const systems = [...new Map(shown.map((server) => [server.id, server])).values()];
  const layoutEntries = (server: Server): MenuEntry[] => [
    {
      text: _('Live'),
      onChoose: () => publish('quickReplayHash', quickReplay.layout, mode.live, undefined, server.id),
    },
    ...lastMinutes(server, (range) =>
      publish('quickReplayHash', quickReplay.layout, mode.search, undefined, server.id, range),
    ),
  ];
  // The index of an item is its panel's number, and the empty array drops the others: cameras of
  // one system at 0 and 2 give [0, 2].
  const panelsOf = (id: string) =>
    items.flatMap((item, index) => (item instanceof Camera && item.server.id === id ? index : []));
  const video = lastMinutes(camera.server, (range) =>
    publish('quickReplayHash', quickReplay.video, mode.search, panel, undefined, range),
  );
  // A single system needs no level of its own. With several, pointing at one marks its panels, and
  // leaving it clears the marks with an empty list.
  const layout =
    systems.length === 1
      ? systems.flatMap(layoutEntries)
      : systems.map((server) => ({
          text: server.name,
          entries: layoutEntries(server),
          onPoint: (isPointed: boolean) => highlight(isPointed ? panelsOf(server.id) : []),
        }));
  return [
    {
      text: _('Quick Replay'),
      entries: [
        { text: _('Video'), entries: video },
        { text: _('Layout'), entries: layout },
      ],
    },
  ];
}

const lastMinutes = (server: Server, replay: (range: TimeRange) => void): MenuEntry[] =>
  MINUTES.map((minutes) => ({
    text: formatString(_('Last {0} minutes'), [minutes]),
    // The clock is read at the choice, so a menu left open still ends its range at that moment.
    // Five minutes start 300,000 ms earlier.
    onChoose: () => {
      const endTime = getSystemTime(server).getTime();
      replay({ startTime: endTime - minutes * 60_000, endTime });
    },
  }));
