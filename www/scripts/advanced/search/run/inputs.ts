import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import { maximumInputsAllowed } from '../../core/limits';
import type { SearchedInputs } from '../../core/records';
import { type Input, isSame } from '../sourceOf';

export type Inputs = {
  readonly cameras: SearchedInputs<Camera>;
  readonly audio: SearchedInputs<AudioDevice>;
};

/** Leaves out what can't be searched together: one search is of one system, and of so many inputs at most. */
export function filterInvalidInputs(
  cameras: readonly Camera[],
  audioInputs: readonly AudioDevice[],
): { cameras: Camera[]; audioInputs: AudioDevice[] } {
  const systemId = (cameras[0] ?? audioInputs[0])?.server.id;
  const valid = <Kind extends Input>(inputs: readonly Kind[], isEnabled: (input: Kind) => boolean): Kind[] =>
    inputs.filter(
      (input, index) =>
        input?.server.id === systemId &&
        isEnabled(input) &&
        inputs.findIndex((other) => other && isSame(other, input)) === index,
    );
  const shown = valid(cameras, ({ disabled }) => !disabled).slice(0, maximumInputsAllowed);
  const heard = valid(audioInputs, ({ enabled }) => enabled);
  return { cameras: shown, audioInputs: heard.slice(0, maximumInputsAllowed - shown.length) };
}

/** Chooses among new inputs. Those that were there before stay as they were, and nobody sees or hears nothing at all. */
export function replaceInputs(
  { cameras, audio }: Inputs,
  newCameras: readonly Camera[],
  newAudio: readonly AudioDevice[],
): Inputs {
  const replaced = {
    cameras: replace(cameras, newCameras, () => true),
    audio: replace(audio, newAudio, (index) => audio.items.length === 0 && index === 0),
  };
  const isAnySelected = Object.values(replaced).some(({ areSelected }) => areSelected.includes(true));
  if (isAnySelected) return replaced;
  return {
    cameras: { items: newCameras, areSelected: newCameras.map(() => true) },
    audio: { items: newAudio, areSelected: newAudio.map((_, index) => index === 0) },
  };
}

function replace<Kind extends Input>(
  { items: earlier, areSelected }: SearchedInputs<Kind>,
  items: readonly Kind[],
  isNewSelected: (index: number) => boolean,
): SearchedInputs<Kind> {
  const choose = (input: Kind, index: number) => {
    const known = earlier.findIndex((other) => isSame(other, input));
    return known < 0 ? isNewSelected(index) : areSelected[known] === true;
  };
  return { items, areSelected: items.map(choose) };
}
