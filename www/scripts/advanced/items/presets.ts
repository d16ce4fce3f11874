import type { Camera } from '../../api-v2/video/Camera';
import { PtzPreset } from '../../api-v2/video/PtzPreset';
import { _ } from '../core/texts';

/** A stored position of a PTZ camera, with the name that the user sees. */
export type NamedPreset = { readonly id: string; readonly name: string };

/** What the client library calls a preset for which the system has no name. */
const { name: NO_NAME } = new PtzPreset();

/** By the records of the cameras, which are others after the next log-in: another user may see other presets. */
const known = new WeakMap<Camera, readonly NamedPreset[]>();
const underWay = new WeakMap<Camera, Promise<readonly NamedPreset[] | undefined>>();

/** The presets that are known of a camera. A digital-PTZ view has those of its own. */
export const presetsOf = (camera: Camera): readonly NamedPreset[] | undefined => known.get(camera);

/** Asks for the presets of a camera as they are now. Gives those of before when the request has failed, or nothing. */
export function fetchPresets(camera: Camera): Promise<readonly NamedPreset[] | undefined> {
  const asked = underWay.get(camera);
  if (asked) return asked;
  const answer = new Promise<readonly NamedPreset[] | undefined>((resolve) => {
    camera.getPtzPresets(({ success }, _camera, listed) => {
      if (success && listed) known.set(camera, listed.map(withName));
      resolve(known.get(camera));
    });
  });
  underWay.set(camera, answer);
  void answer.then(() => underWay.delete(camera));
  return answer;
}

const withName = ({ id, name }: PtzPreset, index: number): NamedPreset => ({
  id: `${id}`,
  name: name && name !== NO_NAME ? name : `${_('Unnamed Preset')}#${index + 1}`,
});
