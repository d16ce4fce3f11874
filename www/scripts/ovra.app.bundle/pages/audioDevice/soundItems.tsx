/*
 * Rows that connect an audio device to a panel group through PanelActions and draw their state
 * from the stores, so a tap changes a row only by way of the store. Two act in the group they are
 * given; the live ones ignore it, fill the live group and change to the live page.
 */
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { Icons } from '../../common/icons/Icons';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import { holdToTalk } from '../../utils/audio/holdToTalk';
import { ActionItem } from './ActionItem';

const { live } = PanelGroupTypes;

export type SoundItemProps = { audioDevice: KZWEB2.AudioDevice; panelGroupId: string };

export function ListenItem({ audioDevice, panelGroupId }: SoundItemProps) {
  // Tells whether the group has an input, not whether sound arrives, so the row can offer to stop
  // while it also reports silence.
  const isListening = useStores(() => PanelStore.getAudioInput(panelGroupId) !== undefined);
  const isSilent = useStores(() => HostDeviceStore.isSilent(audioDevice));
  return isListening ? (
    <ActionItem
      icon={Icons.disconnectAudio}
      title={KZ._('Stop Listening')}
      state={isSilent ? KZ._('No sound') : undefined}
      onTap={() => PanelActions.removeAudioInput(panelGroupId)}
    />
  ) : (
    <ActionItem
      icon={Icons.speakerOn}
      title={KZ._('Listen')}
      onTap={() => PanelActions.setAudioInput({ id: panelGroupId, audioDevice })}
    />
  );
}

/** Talks for as long as it is held. */
export function TalkItem({ audioDevice, panelGroupId }: SoundItemProps) {
  // Capture is asked about as a whole, without naming this device.
  const isTalking = useStores(HostDeviceStore.getAudioCaptureActive);
  const { onPress, onPressUp } = holdToTalk(audioDevice);
  return (
    <ActionItem
      icon={isTalking ? Icons.disconnectMic : Icons.mic}
      title={isTalking ? KZ._('Stop Talking') : KZ._('Talk')}
      onPress={() => {
        // The output is set before the press is passed on, and removed after its end, so that the
        // group has one while the user talks.
        PanelActions.setAudioOutput({ id: panelGroupId, audioDevice });
        onPress();
      }}
      onPressUp={() => {
        onPressUp();
        PanelActions.removeAudioOutput.defer(panelGroupId); // the press may end within a dispatch
      }}
    />
  );
}

export const ListenLiveItem = ({ audioDevice }: SoundItemProps) => (
  <ActionItem
    icon={Icons.speakerOn}
    title={KZ._('Listen in live')}
    onTap={() => {
      // Set before the page changes, so that the live page finds its input when it opens.
      PanelActions.setAudioInput({ id: live, audioDevice });
      ApplicationActions.changePage(PageTypes.live);
    }}
  />
);

export const TalkLiveItem = ({ audioDevice }: SoundItemProps) => (
  <ActionItem
    icon={Icons.mic}
    title={KZ._('Talk in live')}
    onTap={() => {
      // A tap is enough here, as it only hands the device over and doesn't begin to talk.
      PanelActions.setAudioOutput({ id: live, audioDevice });
      ApplicationActions.changePage(PageTypes.live);
    }}
  />
);
