import { PlaybackState } from '@brinmoor/renderer';
import { formatString } from '../libs/UiUtils';
import { useStores } from '../libs/useStores';
import CameraStore from '../stores/CameraStore';
import PanelStore from '../stores/PanelStore';
import type { Camera } from '../types/Camera';
import styles from './Panel.module.css';

type PanelButtonProps = { groupId: string; slot: number; camera?: Camera };

/** What takes the touches of a panel. It lies over the picture and is named by what can be seen there. */
export function PanelButton({ groupId, slot, camera }: PanelButtonProps) {
  const name = useStores([CameraStore, PanelStore], () =>
    camera ? describePanel(camera, PanelStore.getPlaybackState(groupId, slot)) : KZ._('Empty panel'),
  );
  return <button type="button" className={styles.button} aria-label={name} data-no-hover />;
}

function describePanel(camera: Camera, state: PlaybackState | undefined): string {
  const { loss, motion } = CameraStore.getStatus(camera) ?? {};
  if (loss) return formatString(KZ._('{0}, video loss'), [camera.name]);
  if (state !== undefined && state !== PlaybackState.ok) {
    return formatString(KZ._('{0}, no live picture'), [camera.name]);
  }
  return motion ? formatString(KZ._('{0}, motion'), [camera.name]) : camera.name;
}
