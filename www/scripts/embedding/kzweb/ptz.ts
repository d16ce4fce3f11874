import type { Camera } from './Camera';
import { listIn } from './replies';
import { type Callback, pairs, sendCommand, waitForRecord } from './requests';
import { idOf, keyFor } from './Server';
import { askOtherSite, createHandler } from './scriptCalls';

type Preset = { id: string; name: string };

/**
 * Turns a camera, or lists its presets.
 *
 * @param action the number of a preset, or a direction as the web service names it; presets are listed without one, or with
 * a callback in its place
 */
export function ptz(
  camera: Camera,
  action?: string | number | Callback,
  callback?: Callback,
): Preset[] | 0 | 2 | -1 {
  if (!camera.ptz) return -1;
  const server = camera.server || '';
  const target = { s: idOf(server), camera: camera.id };
  const key = action === undefined ? {} : keyFor(server);
  if (typeof action === 'string' || typeof action === 'number') return steer(target, action, key);

  const path = `${kzweb.ptzURL}?${pairs({ ...target, ...key })}`;
  if (kzweb.targetHost !== -1) return askOtherSite('processPresets', path, action ?? callback);
  const reply = waitForRecord(path);
  if (reply === -1) return -1;
  return action ? 0 : listIn<Preset>(reply, 'Presets');
}

export const processPresets = createHandler((reply) => [listIn<Preset>(reply, 'Presets')]);

type Target = { s: string; camera: number };

function steer(target: Target, action: string | number, key: { key?: string }): 0 | 2 {
  const isPreset = action !== '' && Number.isFinite(Number(action));
  const command = { ...target, ...(isPreset ? { preset: Number(action) } : { dir: action }) };
  if (kzweb.targetHost !== -1) {
    kzweb.XSSPost(kzweb.targetHost + kzweb.ptzURL, command);
    return 2;
  }
  sendCommand(kzweb.ptzURL, { ...command, ...key });
  return 0;
}
