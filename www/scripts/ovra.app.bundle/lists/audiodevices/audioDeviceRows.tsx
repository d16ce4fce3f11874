import type * as KZWEB2 from '../../../api-v2';
import type { ListEntry } from '../../common/list/ListEntry';
import { AudioDevice } from '../../types/AudioDevice';
import { AudioDeviceListItem, type AudioDeviceListItemProps } from './AudioDeviceListItem';
import { ClearInputItem } from './ClearInputItem';

/** The list from which a search gets its sound. All others are for what can be heard now. */
export const SEARCH_LIST = 'search-audio-devices-page-list';

type Uses = {
  listening: boolean;
  /** Those that the user may talk to. */
  talkable: readonly KZWEB2.AudioDevice[];
  selectedOutputs?: readonly AudioDevice[];
};

/**
 * What a list shows of its devices before the user types anything: those that serve one of its uses. A speaker that was
 * chosen is there in any case, so that the choice can be taken back.
 */
export const listAudioDevices = (
  devices: readonly KZWEB2.AudioDevice[],
  { listening, talkable, selectedOutputs = [] }: Uses,
): readonly AudioDevice[] =>
  devices
    .map((device) => new AudioDevice(device))
    .filter(
      (device) =>
        (listening && device.source.supportsInput) ||
        talkable.includes(device.source) ||
        isAmong(selectedOutputs, device),
    );

/** What the page around a list decides about its rows. */
export type RowOptions = Pick<AudioDeviceListItemProps, 'onSelectedInputTap' | 'onSelectedOutputTap'> & {
  /** What the user listens to, or has chosen for that. */
  selectedInputs?: readonly AudioDevice[];
  selectedOutputs?: readonly AudioDevice[];
  onItemTap: AudioDeviceListItemProps['onTap'];
  /** Puts a row at the top that takes the choice back. */
  onClearTap?: () => void;
};

export function toRows(
  devices: readonly AudioDevice[],
  talkable: readonly KZWEB2.AudioDevice[],
  { selectedInputs = [], selectedOutputs = [], onItemTap, onClearTap, ...onTaps }: RowOptions,
): ListEntry[] {
  const rows = devices.map(
    (audioDevice): DeviceRow => ({
      key: `audio-list-item-${audioDevice.key}`,
      content: drawDevice,
      source: {
        audioDevice,
        selectedInput: isAmong(selectedInputs, audioDevice),
        selectedOutput: isAmong(selectedOutputs, audioDevice),
        deviceCaptureSupported: talkable.includes(audioDevice.source),
        onTap: onItemTap,
        ...onTaps,
      },
    }),
  );
  const canClear = onClearTap && rows.length > 0 && selectedInputs.length + selectedOutputs.length > 0;
  const clearRow: ClearRow = { key: 'clear-audio-input', content: drawClearRow, onTap: onClearTap };
  return canClear ? [clearRow, ...rows] : rows;
}

const isAmong = (selected: readonly AudioDevice[], { key }: AudioDevice) =>
  selected.some((device) => device.key === key);

type DeviceRow = ListEntry<{ source: AudioDeviceListItemProps }>;
type ClearRow = ListEntry<{ onTap?: () => void }>;

const drawDevice: DeviceRow['content'] = ({ source }) => <AudioDeviceListItem {...source} />;
const drawClearRow: ClearRow['content'] = ({ onTap }) => <ClearInputItem onTap={onTap} />;
