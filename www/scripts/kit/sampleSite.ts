/*
 * Provides one recorder and makes cameras and audio devices that belong to it. All of them share
 * the server object and one counter, so what one sample changes on the server is seen by the
 * others. Pictures are drawn on a canvas and put into the thumbnail cache before a camera is
 * handed out.
 */
import * as KZWEB2 from '../api-v2';
import { ThumbnailSizes } from '../ovra.app.bundle/common/thumbnail/ThumbnailSizes';
import { thumbnailCache } from '../ovra.app.bundle/libs/video/thumbnailCache';
import { Camera } from '../ovra.app.bundle/types/Camera';
import { Permission } from '../ovra.app.bundle/types/Permission';

/* A recorder for samples, with whatever they need. Nobody is ever asked for anything. */

const service = new KZWEB2.Service('http://gate.example');
service.slug = 'kit';
service.name = 'Northgate';

export const server = new KZWEB2.Server(service, 'Recorder 1', '1', false, '0x1');
server.macAddress = '00-16-3E-00-00-01';
server.setUserGroup(
  new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([Permission.live.base, Permission.live.ptz])),
);

/**
 * Cameras and audio devices draw their ids from this one counter, so none is given out twice while
 * the page lives.
 */
let known = 0;

type Fields = Partial<Pick<KZWEB2.Camera, 'name' | 'ptz' | 'disabled' | 'video' | 'formats'>>;

/** A camera whose thumbnails have been fetched already. */
export function createCamera(fields: Fields, children?: readonly Camera[]): Camera {
  known += 1;
  // Assigning onto a real instance keeps its methods. The given fields come last and so override
  // the defaults.
  const source = Object.assign(new KZWEB2.Camera(server, known), {
    video: true,
    formats: ['jpeg'],
    ...fields,
  });
  const camera = new Camera(source, children);
  for (const size of Object.values(ThumbnailSizes))
    thumbnailCache.keep(`${camera.key}-${size}`, drawPicture(known));
  return camera;
}

/** As many stripes as the number says. */
function drawPicture(number: number): string {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [80, 45];
  const context = canvas.getContext('2d');
  // For number 2 the bands begin at 0, 26.7 and 53.3. Each is painted 80 wide, and the next covers
  // its excess. Without a context nothing is painted, but a blank picture is still returned.
  for (let stripe = 0; context && stripe <= number; stripe++) {
    context.fillStyle = `hsl(${number * 40} 40% ${30 + (stripe % 2) * 20}%)`;
    context.fillRect((80 * stripe) / (number + 1), 0, 80, 45);
  }
  return canvas.toDataURL();
}

export const createAudioDevice = (name: string, fields: Partial<KZWEB2.AudioDevice>): KZWEB2.AudioDevice => {
  known += 1;
  return Object.assign(new KZWEB2.AudioDevice(server, `${known}`, name, true), fields);
};
