/*
 * Turns the audio devices of a panel group into the actions of its corner menu. A registered group
 * is followed in the stores: each run reads its devices, compares them with those of the run
 * before, and offers or withdraws only what changed. A tap on a disconnect action changes the
 * panel's devices, which brings the follower round again to withdraw the action.
 */
import type * as KZWEB2 from '../../../api-v2';
import ActionMenuActions from '../../actions/ActionMenuActions';
import PanelActions from '../../actions/PanelActions';
import { Icons } from '../../common/icons/Icons';
import { followStores } from '../../libs/followStores';
import { isSame } from '../../libs/useStores';
import { may } from '../../stores/aggregators/may';
import { nameInPlace } from '../../stores/aggregators/placeOf';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import { type ActionMenuItemData, ActionMenuItemOrders } from '../../types/ActionMenu';
import { getAudioDeviceKey } from '../../types/StoreUtils';
import { holdToTalk } from '../../utils/audio/holdToTalk';
import { ActionMenuItemIcon } from './ActionMenuItemIcon';

/** The name says also where it is, if that might be elsewhere. */
type Device = { source: KZWEB2.AudioDevice; name: string };

/** The sound of a panel group, as far as the user can listen and talk. */
type Devices = { input: Device | undefined; output: Device | undefined };

/**
 * These numbers also serve as the places of the actions in a group: `offer` names an action to
 * delete by its order alone.
 */
const { removeAudioPlayback, startAudioCapture, removeAudioCapture } = ActionMenuItemOrders;

function readDevices(panelGroup: string): Devices {
  // Sound that the phone cannot play counts as no input, so nothing is offered to disconnect.
  const input = HostDeviceStore.getAudioPlaybackSupported()
    ? PanelStore.getAudioInput(panelGroup)
    : undefined;
  const output = PanelStore.getAudioOutput(panelGroup);
  return {
    input: input && nameDevice(input),
    output: output && may('talk', output) ? nameDevice(output) : undefined,
  };
}

const nameDevice = (source: KZWEB2.AudioDevice): Device => ({ source, name: nameInPlace(source) });

/** Keeps the actions of every panel group with live video in step with the sound of the group. */
class ActionMenuManager {
  /** How to stop following each group. */
  readonly #stops = new Map<string, () => void>();

  registerPanelGroup(panelGroup: string): void {
    // Registrations are not counted. A second one for the same group does nothing, and a single
    // unregistering ends the following for both.
    if (this.#stops.has(panelGroup)) return;
    // Undefined only in the first run, which therefore offers input and output even if there is no
    // device. That deletes actions left from an earlier registration.
    let before: Devices | undefined;
    const stop = followStores(() => {
      const devices = readDevices(panelGroup);
      // `readDevices` makes new objects on every run, so comparing them with `===` would offer the
      // same device again each time.
      if (!before || !isSame(devices.input, before.input)) offerInput(panelGroup, devices.input);
      if (!before || !isSame(devices.output, before.output)) offerOutput(panelGroup, devices.output);
      before = devices;
    });
    this.#stops.set(panelGroup, stop);
  }

  /** The actions stay as they are, until the group is registered again. */
  unregisterPanelGroup(panelGroup: string): void {
    this.#stops.get(panelGroup)?.();
    this.#stops.delete(panelGroup);
  }
}

/** Deferred, since a page may come within a dispatch. */
function offer(panelGroup: string, order: number, item: ActionMenuItemData | undefined): void {
  if (item) ActionMenuActions.setItem.defer({ panelGroup, item: { ...item, order } });
  else ActionMenuActions.deleteItem.defer({ panelGroup, order });
}

function offerInput(panelGroup: string, device: Device | undefined): void {
  offer(
    panelGroup,
    removeAudioPlayback,
    device && {
      id: `disconnect-audio${getAudioDeviceKey(device.source)}`,
      icon: <ActionMenuItemIcon icon={Icons.disconnectAudio} />,
      title: KZ._('Disconnect Audio'),
      content: device.name,
      // A function, so that silence is looked up when the status is shown. It is no part of
      // `Devices`, and a change of it does not renew the action.
      status: () => (HostDeviceStore.isSilent(device.source) ? KZ._('No sound') : ''),
      onTap: () => PanelActions.removeAudioInput(panelGroup),
    },
  );
}

/**
 * Both actions depend on the same device, so they come and go together. Without a device, `offer`
 * gets undefined twice and deletes both.
 */
function offerOutput(panelGroup: string, device: Device | undefined): void {
  offer(
    panelGroup,
    startAudioCapture,
    device && {
      id: `capture-audio${getAudioDeviceKey(device.source)}`,
      icon: <ActionMenuItemIcon icon={Icons.mic} />,
      title: KZ._('Press to talk'),
      content: device.name,
      status: () => (HostDeviceStore.getAudioCaptureActive() ? KZ._('Transmitting') : ''),
      ...holdToTalk(device.source),
    },
  );
  offer(
    panelGroup,
    removeAudioCapture,
    device && {
      id: `disconnect-microphone${getAudioDeviceKey(device.source)}`,
      icon: <ActionMenuItemIcon icon={Icons.disconnectMic} />,
      title: KZ._('Disconnect Microphone'),
      content: device.name,
      onTap: () => PanelActions.removeAudioOutput(panelGroup),
    },
  );
}

/**
 * One instance for all menus, since its map is what keeps a group from being followed twice.
 */
export const LivePanelActionMenuManager = new ActionMenuManager();
