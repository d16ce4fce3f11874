/*
 * Draws one row for a camera or stream and settles whether it looks disabled, from what the page
 * says or else from whether there is video. It also holds the text match that filterCameras uses,
 * next to the lines it has to agree with.
 */
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import textStyles from '../../common/texts.module.css';
import { useStores } from '../../libs/useStores';
import type { Camera } from '../../types/Camera';
import { PtzIcon, UnsupportedIcon, VideoLossIcon } from './CameraIcons';
import styles from './CamerasListItem.module.css';
import { CamerasListThumbnail } from './CamerasListThumbnail';
import { SourceIndicators } from './SourceIndicators';
import { hasAnyVideo, hasStreams } from './streams';

export type CamerasListItemProps = {
  camera: Camera;
  /**
   * Looks disabled, but reports taps if there is `onTap`: the page decides what they mean. Unless it is given, that goes for a
   * camera while there is no video of it.
   */
  disabled?: boolean;
  selected?: boolean;
  showSourceIndicators?: boolean;
  /**
   * Gets the state the row was drawn with, so the page needn't work it out again.
   */
  onTap?: (camera: Camera, isDisabled: boolean, isSelected: boolean) => void;
};

/** A camera, or one of its streams. */
export function CamerasListItem({
  camera,
  disabled,
  selected = false,
  showSourceIndicators = false,
  onTap,
}: CamerasListItemProps) {
  // Further streams and cloud copies count too: a camera whose recorder sends nothing keeps its
  // video as long as a copy has some.
  const hasVideo = useStores(() => hasAnyVideo(camera));
  // A given false wins over missing video: such a row shows the sign for lost video but isn't
  // dimmed.
  const isDisabled = disabled ?? !hasVideo;
  // Dimming follows the state alone, while real disabling also needs onTap to be missing. A
  // disabled camera with a handler is therefore dimmed and still reports taps.
  return (
    <ListItem
      left={<CamerasListThumbnail camera={camera} autocontext={hasStreams(camera)} />}
      lines={[
        showSourceIndicators ? (
          <span key="name" className={styles.name}>
            <span className={textStyles.oneLine}>{camera.name}</span>
            <SourceIndicators camera={camera} display />
          </span>
        ) : (
          camera.name
        ),
        camera.service,
        camera.server,
      ]}
      right={
        <span className={styles.signs}>
          {!hasVideo && <VideoLossIcon />}
          <UnsupportedIcon camera={camera} />
          <PtzIcon camera={camera} />
        </span>
      }
      selected={selected}
      disabled={isDisabled && !onTap}
      dimmed={isDisabled}
      onTap={() => onTap?.(camera, isDisabled, selected)}
    />
  );
}

// Searches the same three texts that the row shows as lines. Further streams aren't looked at
// here; walking through them is up to the caller.
CamerasListItem.containsText = ({ camera }: Pick<CamerasListItemProps, 'camera'>, text: string): boolean =>
  matchesText([camera.name, camera.service, camera.server], text);
