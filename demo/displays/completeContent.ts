/*
 * Turns the JSON text of a sender into what displays get. A live view gains a name, a fresh id and
 * the geometry of its panels; a live tour gains its description and steps from the visitors'
 * recorders. Content of other types is passed on as parsed.
 */
import { randomUUID } from 'node:crypto';
import { VideoPushMessageTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { Refusal } from '../Refusal';
import { grid, oneLarge } from '../site/layouts';
import type { Visitor } from '../visitors';

type SentView = { layout: number; items: object[] };
type SentTour = { name: string; folders: string[] };

const MAX_PANELS = 100;

/** Reads what a sender wants to be shown, and adds what they leave out and displays expect. */
export function completeContent(type: number, text: string, visitors: readonly Visitor[]): unknown {
  try {
    const content = JSON.parse(text);
    if (type === VideoPushMessageTypes.liveViews) return completeView(content);
    if (type === VideoPushMessageTypes.liveTours) return completeTour(content, visitors);
    return content;
  } catch {
    // Also reached when the JSON is valid but lacks a part that is needed, such as the items of a
    // view.
    throw new Refusal('The content could not be read', 400);
  }
}

function completeView({ layout, items }: SentView) {
  const { columns, rows, slots } = layoutFor(Math.min(Math.max(layout, 1), MAX_PANELS));
  return {
    name: 'Video Push',
    id: randomUUID(),
    layout,
    layout_info: { width: columns, height: rows, length: slots.length, slots },
    items: items.map((item) => ({ digitalPtzType: null, ...item })),
  };
}

/** Panels of one size, but for the one layout of clients that can be told by its number of panels. */
function layoutFor(panels: number) {
  if (panels === oneLarge.slots.length) return oneLarge;
  // Seven panels make three columns and three rows, of which the slots after the seventh are
  // dropped.
  const columns = Math.ceil(Math.sqrt(panels));
  const layout = grid(columns, Math.ceil(panels / columns));
  return { ...layout, slots: layout.slots.slice(0, panels) };
}

function completeTour({ name, folders }: SentTour, visitors: readonly Visitor[]) {
  // A sender's folders start with an empty root, which the recorder's own list lacks. A tour that
  // isn't found is sent without steps.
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
