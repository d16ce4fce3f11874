/*
 * Reads and changes what a recorder keeps for one camera, and tells of the items associated with
 * it. A POST does one of two things: with a password it lifts the camera's protection for the
 * session, otherwise it changes either the name or the text. Values from the form are checked
 * completely before any of them reaches the camera.
 */
import { associationLabel, overlayStyle } from '../../www/scripts/api-v2/head/associationTypes';
import { fontColor } from '../../www/scripts/api-v2/head/fonts';
import { findListedCamera } from '../findCamera';
import { byMethod, type RouteTable, succeed } from '../http';
import { readNumber } from '../ptzCommands';
import { notPermitted, Refusal } from '../Refusal';
import { mayChangeCameras } from '../rights';
import type { Site } from '../Site';
import { defaultOsd, type Osd } from '../site/cameraSettings';
import type { Camera } from '../site/records';
import { change, readerOf } from '../storing';
import { type Visitor, visitorOf } from '../visitors';

/** What is set for a camera on its recorder. Text and protection are kept and told; the pictures ignore both. */
export const cameraSettingRoutes = (site: Site): RouteTable => ({
  camera: byMethod({
    GET: (request) => {
      const camera = findListedCamera(readerOf(visitorOf(site, request)), request.data.get('camera'));
      return succeed({
        camera: { averageFrameSize: frameSizeOf(camera), osdInfo: camera.osd ?? defaultOsd },
      });
    },
    POST: (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      const camera = findListedCamera(visitor, data.get('camera'));
      // The password is looked at first, so lifting the protection doesn't need the right to
      // change cameras. Other fields in such a request are ignored.
      if (data.has('rvwPassword')) liftProtection(camera, visitor, data.get('rvwPassword'));
      else if (!mayChangeCameras(visitor.group)) throw notPermitted();
      else change(visitor.recorder, () => Object.assign(camera, readSettings(data)));
      return succeed();
    },
  }),

  associationsCamera: (request) => {
    const camera = findListedCamera(visitorOf(site, request), request.data.get('camera'));
    return succeed({ association: describeAssociation(camera) });
  },
});

/** Bytes, about what a JPEG of this size and quality has. */
const frameSizeOf = ({ width, height, quality = 8 }: Camera) => Math.round((width * height * quality) / 180);

function liftProtection({ protection }: Camera, { s }: Visitor, password: string | null): void {
  // A camera without protection refuses any password too.
  if (!protection || protection.password !== password) throw new Refusal('Invalid password');
  // The protection is lifted for this session alone; the list of cameras looks here to tell
  // whether it is.
  protection.liftedFor.push(s);
}

function readName(data: URLSearchParams): string {
  const name = data.get('name');
  if (!name) throw new Refusal('A camera needs a name.');
  return name;
}

/**
 * The mere presence of a name decides, so an empty one is refused by readName and not taken for a
 * change of the text.
 */
const readSettings = (data: URLSearchParams): Partial<Camera> =>
  data.has('name') ? { name: readName(data) } : { osd: readOsd(data) };

/** Each setting is read as the kind of value that its default is. Recorders take all of them or none. */
function readOsd(data: URLSearchParams): Osd {
  const settings = Object.entries(defaultOsd).map(([name, usual]) => {
    const text = data.get(name);
    // Only an absent setting is refused. An empty text is a value, and for a boolean whatever
    // isn't "true" means false.
    if (text === null) throw new Refusal(`${name} is missing.`);
    if (typeof usual === 'boolean') return [name, text === 'true'];
    return [name, typeof usual === 'number' ? readNumber(data, name) : text];
  });
  return Object.fromEntries(settings);
}

/**
 * Null for a camera without associated items. The position of an item is its index in the list,
 * and replaces one that the item may carry itself.
 */
export const describeAssociation = ({ id, associated }: Camera) =>
  associated
    ? {
        guid: `a-${id}`,
        label: associationLabel.none,
        overlayStyle: associated.isHidden ? overlayStyle.hover : overlayStyle.persistent,
        position: associated.position,
        backgroundColor: associated.backgroundColor ?? fontColor.black,
        opacity: associated.opacity ?? 50,
        fontName: 'Sans',
        fontSize: 10,
        fontStyle: 0,
        fontColor: fontColor.white,
        fontFamily: 0,
        fontWeight: 0,
        items: associated.items.map((item, position) => ({
          statusOnly: false,
          extra: null,
          ...item,
          position,
        })),
      }
    : null;
