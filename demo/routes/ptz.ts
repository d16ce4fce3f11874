/*
 * Steers cameras and digital-PTZ views, and makes, shows and deletes such views. A GET to
 * digitalPtz without `ptz` makes a view and answers its ptzId; later requests give that id as
 * `ptz`, or as `camera` to the ptz route, which then moves the view instead of a camera's head.
 * Views are looked up through the visitor, so the handlers find the visitor first.
 */
import { errors } from '../../www/scripts/api-v2/head/errors';
import { digitalPtzTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import type { DigitalView } from '../DigitalView';
import { createView, deleteView, findView, noteDeletion } from '../digitalViews';
import { findListedCamera } from '../findCamera';
import { byMethod, type DemoReply, type RouteTable, succeed } from '../http';
import type { Rectangle } from '../pictures/Picture';
import { commandOf, describePresets, readNumber, steer } from '../ptzCommands';
import { headOf } from '../ptzHeads';
import { notPermitted, Refusal } from '../Refusal';
import { mayLive } from '../rights';
import type { Site } from '../Site';
import { isDigital, type View } from '../site/arrangements';
import { requireKey, type Visitor, visitorOf } from '../visitors';

/** Pan, tilt and zoom, of mechanical cameras and of digital-PTZ views. */
export const ptzRoutes = (site: Site): RouteTable => ({
  // The first web services take commands as GET, so that the method says nothing.
  ptz: (request) => {
    const { data } = request;
    const visitor = visitorOf(site, request);
    const command = commandOf(data);
    // Asking for the presets needs no key, only a command does. The result is dropped, so
    // requireKey can stop the request only by throwing.
    if (command) requireKey(site, request, [visitor]);
    const view = findView(visitor, data.get('camera'));
    // A view's id goes first; the cameras are searched only when no view has it.
    const steered = view ?? headOf(findListedCamera(visitor, data.get('camera')));
    if (!steered) return { body: errors.ptz };
    // The right is asked for with mechanical heads alone, but for their presets too. A camera
    // without a head has got its own error by now.
    if (!view && !mayLive(visitor.group, 'ptz')) throw notPermitted();
    if (!command) return { body: { Presets: describePresets(steered) } };
    steer(steered, command, data);
    const camera = Number(data.get('camera'));
    // Comes after steer, so that a command at which steer throws isn't kept.
    site.ptzCommands.push({ recorder: visitor.recorder.id, camera, ...command, time: Date.now() });
    return succeed();
  },

  digitalPtz: byMethod({
    GET: (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      if (!data.has('ptz')) return create(visitor, data);
      const view = viewOf(visitor, data);
      if (data.has('slot')) {
        const part = storedPart(visitor, data);
        if (!part) throw new Refusal('The panel has no such settings.');
        view.show(part);
        return succeed();
      }
      const direction = data.get('dir');
      if (direction !== null) return succeed({ canMove: view.canMove(direction) });
      // Comes after slot and dir, which a dewarped view may still be asked for.
      if (view.type === digitalPtzTypes.dewarp) throw new Refusal('A dewarped view has no rectangle.');
      return succeed(view.rectangle());
    },
    POST: (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      requireKey(site, request, [visitor]);
      const isDeletion = data.get('action') === 'delete';
      // Noted before viewOf, which throws for an unknown id, so that a deletion is noted even if
      // there is no such view.
      if (isDeletion) noteDeletion(visitor, data.get('ptz'));
      const view = viewOf(visitor, data);
      if (isDeletion) {
        deleteView(visitor, view);
        site.streams.closeThose(view.camera);
        return succeed();
      }
      const read = (name: string) => readNumber(data, name);
      view.show({ x: read('x'), y: read('y'), width: read('w'), height: read('h') });
      return succeed(view.rectangle());
    },
  }),
});

function create(visitor: Visitor, data: URLSearchParams): DemoReply {
  const source = findListedCamera(visitor, data.get('camera'));
  const type = source.digitalPtz?.find((offered) => offered === data.get('type'));
  if (!type) throw new Refusal('The camera offers no such view.');
  const view = createView(visitor, source, type);
  view.show(storedPart(visitor, data) ?? view.rectangle());
  return succeed({ ptzId: view.camera.id, ...view.rectangle() });
}

/** What a panel of one of the recorder's views shows of its camera. Without an id, a view goes by folder and name. */
function storedPart({ recorder }: Visitor, data: URLSearchParams): Rectangle | undefined {
  // Only the last folder of the path counts: ['Site', 'Gates'] is asked for as Gates. An empty
  // `folder` finds views that lie in none.
  const isInFolder = ({ folder }: View) =>
    !data.has('folder') || data.get('folder') === (folder.at(-1) ?? '');
  const stored = recorder.views.find((view) =>
    data.has('viewid') ? view.id === data.get('viewid') : view.name === data.get('view') && isInFolder(view),
  );
  // A missing slot is null, which Number makes 0, the first panel; a word makes NaN, which finds
  // no panel.
  const panel = stored?.panels[Number(data.get('slot'))];
  return isDigital(panel) ? panel.part : undefined;
}

function viewOf(visitor: Visitor, data: URLSearchParams): DigitalView {
  const view = findView(visitor, data.get('ptz'));
  if (!view) throw new Refusal('Unknown view');
  return view;
}
