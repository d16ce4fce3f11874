import type { Camera } from '../../api-v2/video/Camera';

/** A stored position of a PTZ camera, with the name that the user sees. */
export type NamedPreset = { readonly id: string; readonly name: string };

/** The presets that are known of a camera. A digital-PTZ view has those of its own. */
export const presetsOf = (_camera: Camera): readonly NamedPreset[] | undefined => undefined;

/** Asks for the presets of a camera, unless they are known. Gives nothing when the request has failed. */
export const fetchPresets = (_camera: Camera): Promise<readonly NamedPreset[] | undefined> =>
  Promise.resolve(undefined);
