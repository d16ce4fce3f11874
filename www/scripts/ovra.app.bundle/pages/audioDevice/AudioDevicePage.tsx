/*
 * Looks up the chosen audio device among those listed now and builds the page around the result. A
 * device that is found becomes the target of the details frame and gets its actions, while one
 * that isn't leaves a message in their place. Frame and actions share one panel group, so the
 * sound started here belongs to this page.
 */
import { useEffect } from 'react';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import AudioDevicePageStore from '../../stores/AudioDevicePageStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { DetailsPage } from '../details/DetailsPage';
import { AudioDeviceActionList } from './AudioDeviceActionList';
import styles from './AudioDevicePage.module.css';

const GROUP = PanelGroupTypes.audioAssociations;
const { audioInput, audioOutput } = KZWEB2.associationType;

/** A microphone or a speaker, with the cameras around it and all that can be done with it. */
export function AudioDevicePage() {
  // Taken from the chosen record rather than the listed one, so the title outlasts the device's
  // entry in the list.
  const name = useStores(() => AudioDevicePageStore.getTargetDevice()?.name);
  const audioDevice = useStores(findTarget);
  // Runs only when the page goes, and deferred, as that may happen within a dispatch.
  useEffect(() => () => PanelActions.removeAudioInput.defer(GROUP), []);
  return (
    <DetailsPage
      pageName="audio-device-page"
      title={audioDevice?.name ?? name}
      panelGroupId={GROUP}
      target={
        audioDevice && {
          server: audioDevice.server,
          types: [audioInput, audioOutput],
          ids: [audioDevice.id],
        }
      }
    >
      {audioDevice ? (
        <>
          <p className={styles.name}>{audioDevice.name}</p>
          <AudioDeviceActionList audioDevice={audioDevice} panelGroupId={GROUP} />
        </>
      ) : (
        <DefaultEmptyList
          body={KZ.N_('It may have been removed, or its server or device is switched off.')}
        />
      )}
    </DetailsPage>
  );
}

/** As its recorder lists it now, if it does. */
function findTarget() {
  const chosen = AudioDevicePageStore.getTargetDevice();
  return chosen && AudioDeviceStore.getAudioDevice(chosen.server, chosen.id);
}
