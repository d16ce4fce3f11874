import { formatString } from '@brinmoor/localization/formatString';
import { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import type { TimeRange } from '../../core/messages';
import { _ } from '../../core/texts';
import { mode, quickReplay } from '../../core/types';
import type { MenuEntry } from '../../kit/menu/entries';
import { may } from '../../state/rights';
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
  const systems = [...new Map(shown.map(({ id, name }) => [id, name]))];
  const layoutEntries = (id: string): MenuEntry[] => [
    {
      text: _('Live'),
      onChoose: () => publish('quickReplayHash', quickReplay.layout, mode.live, undefined, id),
    },
    ...lastMinutes((range) =>
      publish('quickReplayHash', quickReplay.layout, mode.search, undefined, id, range),
    ),
  ];
  const panelsOf = (id: string) =>
    items.flatMap((item, index) => (item instanceof Camera && item.server.id === id ? index : []));
  const video = lastMinutes((range) =>
    publish('quickReplayHash', quickReplay.video, mode.search, panel, undefined, range),
  );
  const layout =
    systems.length === 1
      ? systems.flatMap(([id]) => layoutEntries(id))
      : systems.map(([id, name]) => ({
          text: name,
          entries: layoutEntries(id),
          onPoint: (isPointed: boolean) => highlight(isPointed ? panelsOf(id) : []),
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

const lastMinutes = (replay: (range: TimeRange) => void): MenuEntry[] =>
  MINUTES.map((minutes) => ({
    text: formatString(_('Last {0} minutes'), [minutes]),
    onChoose: () => {
      const endTime = Date.now();
      replay({ startTime: endTime - minutes * 60_000, endTime });
    },
  }));
