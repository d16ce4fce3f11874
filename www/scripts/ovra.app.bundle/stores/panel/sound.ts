import type * as KZWEB2 from '../../../api-v2';
import type { PanelAudio } from '../../actions/PanelActions';
import { ARRANGEMENT, isLiveAside, OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { toReference } from '../../libs/video/PanelGroupUtils';
import type { ItemReference } from '../../types/ClientView';
import { getAudioDeviceKey, isOwnedBy } from '../../types/StoreUtils';
import AudioDeviceStore from '../AudioDeviceStore';
import HostDeviceStore from '../HostDeviceStore';
import type { PanelGroup } from './PanelGroup';
import { changeGroup, changeGroups, getGroup, type PanelState } from './PanelState';
import { findLatestView, startWaiting, stopWaiting, withListedAudio, withWaiting } from './waitingView';

const { live } = PanelGroupTypes;

/** What lies beneath the live page. */
const ASIDE: readonly string[] = [OWN_LIVE, ARRANGEMENT];

/** What decides about the sound of a group while one view follows another, as in a tour. */
export type SoundChoice = {
  /** What the user has asked for. It is heard with every view that has no sound of its own. */
  asked?: ItemReference;
  /** The key of the audio device that the view on the panels has brought. */
  ofView?: string;
  /** Whether the user has decided since then, be it for silence. */
  isOverruled: boolean;
};

/** The group after the user has decided what they hear with it, if anything. */
export const withAskedSound = (group: PanelGroup, audioInput?: KZWEB2.AudioDevice): PanelGroup => ({
  ...group,
  audioInput,
  eventInput: undefined,
  sound: { ...group.sound, asked: audioInput && toReference(audioInput), isOverruled: true },
});

/** The group without the wish for a sound of recorders and web services that the user has given up. */
export const withoutWishFor = (group: PanelGroup, ownerKeys: readonly string[]): PanelGroup =>
  group.sound?.asked && isOwnedBy(group.sound.asked.serverKey, ownerKeys)
    ? { ...group, sound: undefined }
    : group;

/** The group with the sound of the view that follows there. The same view may follow itself, as when a tour goes on. */
export function withSoundOfView(group: PanelGroup, device?: KZWEB2.AudioDevice): PanelGroup {
  const { asked, ofView: before, isOverruled: wasOverruled = false } = group.sound ?? {};
  const ofView = device && getAudioDeviceKey(device);
  const isOverruled = wasOverruled && ofView === before;
  const sound = { asked, ofView, isOverruled };
  if (device && !isOverruled) return { ...group, sound, audioInput: device, waiting: undefined };
  const waiting = asked && { name: '', size: 0, items: [], audio: { input: asked } };
  return withListedAudio({ ...group, sound, audioInput: undefined, waiting });
}

/** The group with the sound of its view, where a recorder has listed that late and the user hasn't decided meanwhile. */
export function withLateSound(group: PanelGroup): PanelGroup {
  const { view, sound, waiting } = group;
  if (!view || sound?.ofView || sound?.isOverruled || !HostDeviceStore.getAudioPlaybackSupported())
    return group;
  const device = AudioDeviceStore.getAudioForView(findLatestView(view));
  if (!device) return group;
  return { ...withSoundOfView(group, device), waiting: waiting && stopWaiting.forAudio('input')(waiting) };
}

/** While something else has the live page, the user decides about the sound of their own view, too. */
export function setAudioInput(state: PanelState, { id, audioDevice }: PanelAudio): PanelState {
  const audioInput = HostDeviceStore.getAudioPlaybackSupported() ? audioDevice : undefined;
  return changeAside(askFor(state, id, audioInput), id, (own) => withAskedSound(own, audioInput));
}

/** Changes what lies beneath the group that is on the live page. */
const changeAside = (state: PanelState, id: string, change: (group: PanelGroup) => PanelGroup) =>
  id === live
    ? changeGroups(state, (group, other) => (ASIDE.includes(other) ? change(group) : group))
    : state;

/** Whoever silences the microphone of an event hears again what they had chosen. */
export function removeAudioInput(state: PanelState, id: string): PanelState {
  if (getGroup(state, id).eventInput) return changeGroup(state, id, { eventInput: undefined });
  const { audioInput } = getGroup(state, id);
  return changeAside(askFor(state, id), id, (own) =>
    own.audioInput === audioInput ? withAskedSound(own) : own,
  );
}

const askFor = (state: PanelState, id: string, audioInput?: KZWEB2.AudioDevice) =>
  changeGroup(state, id, withAskedSound(withoutAwaited(getGroup(state, id), 'input'), audioInput));

const withoutAwaited = (group: PanelGroup, direction: 'input' | 'output') =>
  withWaiting(group, stopWaiting.forAudio(direction));

/** The editor keeps what the view had. */
export function refuseAudioInput(state: PanelState, id: string): PanelState {
  if (id !== PanelGroupTypes.editView) return removeAudioInput(state, id);
  const group = getGroup(state, id);
  const silent = { ...group, audioInput: undefined };
  return changeGroup(state, id, { ...silent, waiting: startWaiting(group, silent) });
}

/** What an event lets the user hear on the live page, by a microphone or by a view with sound. */
function findEventSound(state: PanelState, id: string): KZWEB2.AudioDevice | undefined {
  if (id !== live) return undefined;
  const { eventInput, audioInput } = getGroup(state, live);
  const isOwn = !isLiveAside(state.groups) || audioInput === getGroup(state, OWN_LIVE).audioInput;
  return eventInput ?? (isOwn ? undefined : audioInput);
}

/** Whom the user talks to. Whoever hears an event answers it, or else another door would hear what is meant for this one. */
export function findAudioOutput(state: PanelState, id: string): KZWEB2.AudioDevice | undefined {
  const { audioOutput, unanswered } = getGroup(state, id);
  const heard = findEventSound(state, id);
  if (!heard || getAudioDeviceKey(heard) === unanswered) return audioOutput;
  return heard.supportsOutput ? heard : undefined;
}

/** Whoever chooses what an event lets them hear has answered that, and nothing else: their own choice is back after it. */
export function setAudioOutput(state: PanelState, { id, audioDevice }: PanelAudio): PanelState {
  const heard = findEventSound(state, id);
  if (heard && getAudioDeviceKey(heard) === getAudioDeviceKey(audioDevice))
    return changeGroup(state, id, { unanswered: undefined });
  return talkTo(state, id, HostDeviceStore.getAudioCaptureSupported() ? audioDevice : undefined);
}

/** Whoever doesn't want to answer an event talks again to whom they had chosen. */
export function removeAudioOutput(state: PanelState, id: string): PanelState {
  const heard = findEventSound(state, id);
  if (heard && findAudioOutput(state, id) === heard)
    return changeGroup(state, id, { unanswered: getAudioDeviceKey(heard) });
  return talkTo(state, id);
}

function talkTo(state: PanelState, id: string, audioOutput?: KZWEB2.AudioDevice): PanelState {
  const heard = findEventSound(state, id);
  const unanswered = heard && getAudioDeviceKey(heard);
  return changeGroup(state, id, {
    ...withoutAwaited(getGroup(state, id), 'output'),
    audioOutput,
    unanswered,
  });
}
