import { DigitalView } from './DigitalView';
import type { Camera, Recorder } from './site/records';
import type { MadeView } from './steering';
import type { Visitor } from './visitors';

/** Views are asked for by the same parameter as cameras, and so their ids lie above those of all cameras. */
const FIRST_ID = 9001;

type Views = { nextId: number; open: Map<string, DigitalView>; made: MadeView[] };

const viewsByRecorder = new WeakMap<Recorder, Views>();

function viewsOf({ recorder }: Pick<Visitor, 'recorder'>): Views {
  const views = viewsByRecorder.get(recorder) ?? { nextId: FIRST_ID, open: new Map(), made: [] };
  viewsByRecorder.set(recorder, views);
  return views;
}

export function createView(visitor: Visitor, source: Camera, type: string): DigitalView {
  const views = viewsOf(visitor);
  const view = new DigitalView(views.nextId++, visitor.s, type, source);
  views.open.set(`${view.camera.id}`, view);
  views.made.push({ id: view.camera.id, camera: source.id, kind: type, madeAt: Date.now(), deletedAt: [] });
  return view;
}

export const madeOn = (recorder: Recorder): MadeView[] => viewsOf({ recorder }).made;

/** Also of a view that is gone already. */
export function noteDeletion(visitor: Visitor, id: string | null): void {
  const noted = viewsOf(visitor).made.find((made) => `${made.id}` === id);
  noted?.deletedAt.push(Date.now());
}

/** All that were made on a recorder and not deleted, also by sessions that have ended. */
export const viewsOn = (recorder: Recorder): DigitalView[] => [...viewsOf({ recorder }).open.values()];

/** Only the session that made a digital-PTZ view finds it, and so it ends with that session. */
export function findView(visitor: Visitor, id: string | null): DigitalView | undefined {
  const view = viewsOf(visitor).open.get(id ?? '');
  return view?.s === visitor.s ? view : undefined;
}

export function deleteView(place: Pick<Visitor, 'recorder'>, view: DigitalView): void {
  viewsOf(place).open.delete(`${view.camera.id}`);
}

/** Also those of sessions that go on: where nobody has to log in, they outlast a restart. */
export const forgetViews = (recorder: Recorder): void => viewsOf({ recorder }).open.clear();
