import { useEffect } from 'react';
import { PanelGroupLiveButton } from '../../common/buttons/PanelGroupLiveButton';
import { PreviewPage } from '../../common/components/page/PreviewPage';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { PanelGroupSearchButton } from '../../panels/PanelGroupSearchButton';
import AudioDevicePageStore from '../../stores/AudioDevicePageStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { AudioDeviceActionList } from './AudioDeviceActionList';
import styles from './AudioDevicePage.module.css';
import { AudioDeviceVideo } from './AudioDeviceVideo';
import { leaveListening } from './listenHere';
import { useAssociatedCameras } from './useAssociatedCameras';

const GROUP = PanelGroupTypes.audioAssociations;

/** A microphone or a speaker, with the cameras around it and all that can be done with it. */
export function AudioDevicePage() {
  const audioDevice = useStores([AudioDevicePageStore, AudioDeviceStore], findTarget);
  const hasCameras = useAssociatedCameras(audioDevice, GROUP);
  useEffect(() => leaveListening, []);
  return (
    <PreviewPage
      pageName="audio-device-page"
      header={<Toolbar left={[<BackButton key="back" />]} title={audioDevice?.name} />}
      preview={(size) => hasCameras && <AudioDeviceVideo size={size} panelGroupId={GROUP} />}
    >
      {hasCameras && (
        <div className={styles.buttons}>
          <PanelGroupLiveButton panelGroupId={GROUP} />
          <PanelGroupSearchButton panelGroupId={GROUP} />
        </div>
      )}
      {audioDevice && (
        <>
          <p className={styles.name}>{audioDevice.name}</p>
          <AudioDeviceActionList audioDevice={audioDevice} panelGroupId={GROUP} />
        </>
      )}
    </PreviewPage>
  );
}

/** As its recorder lists it now, if it does. */
function findTarget() {
  const chosen = AudioDevicePageStore.getTargetDevice();
  return chosen && (AudioDeviceStore.getAudioDevice(chosen.server, chosen.id) ?? chosen);
}
