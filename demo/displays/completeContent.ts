import { VideoPushMessageTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Visitor } from '../visitors';

type SentView = { layout: number; items: object[] };
type SentTour = { name: string; folders: string[] };

/** Adds what senders leave out and displays expect. */
export function completeContent(type: number, content: unknown, visitors: readonly Visitor[]): unknown {
  if (type === VideoPushMessageTypes.liveViews) return completeView(content as SentView);
  if (type === VideoPushMessageTypes.liveTours) return completeTour(content as SentTour, visitors);
  return content;
}

function completeView({ layout, items }: SentView) {
  const columns = Math.max(1, Math.ceil(Math.sqrt(layout)));
  const rows = Math.max(1, Math.ceil(layout / columns));
  const slots = Array.from({ length: Math.max(layout, 0) }, (_, slot) => ({
    x: slot % columns,
    y: Math.floor(slot / columns),
    width: 1,
    height: 1,
  }));
  return {
    name: '',
    id: '',
    layout,
    layout_info: { width: columns, height: rows, length: layout, slots },
    items: items.map((item) => ({ digitalPtzType: null, ...item })),
  };
}

function completeTour({ name, folders }: SentTour, visitors: readonly Visitor[]) {
  const tour = visitors
    .flatMap(({ recorder }) => recorder.tours)
    .find((listed) => listed.name === name && ['', ...listed.folder].join('\n') === folders.join('\n'));
  return {
    name,
    description: tour?.description ?? '',
    folders,
    views: (tour?.steps ?? []).map(({ view, seconds }, index) => ({ index, dwell: seconds, view })),
  };
}
