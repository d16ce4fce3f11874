import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import textStyles from '../../common/texts.module.css';
import type { Camera } from '../../types/Camera';
import { PtzIcon, UnsupportedIcon, VideoLossIcon } from './CameraIcons';
import styles from './CamerasListItem.module.css';
import { CamerasListThumbnail } from './CamerasListThumbnail';
import { SourceIndicators } from './SourceIndicators';
import { hasStreams } from './streams';

export type CamerasListItemProps = {
  camera: Camera;
  /** Looks disabled, but reports taps if there is `onTap`: the page decides what they mean. */
  disabled?: boolean;
  selected?: boolean;
  showSourceIndicators?: boolean;
  onTap?: (camera: Camera, isDisabled: boolean, isSelected: boolean) => void;
};

/** A camera, or one of its streams. */
export const CamerasListItem = ({
  camera,
  disabled = false,
  selected = false,
  showSourceIndicators = false,
  onTap,
}: CamerasListItemProps) => (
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
        <VideoLossIcon camera={camera} />
        <UnsupportedIcon camera={camera} />
        <PtzIcon camera={camera} />
      </span>
    }
    selected={selected}
    disabled={disabled && !onTap}
    dimmed={disabled}
    onTap={() => onTap?.(camera, disabled, selected)}
  />
);

CamerasListItem.containsText = ({ camera }: Pick<CamerasListItemProps, 'camera'>, text: string): boolean =>
  matchesText([camera.name, camera.service, camera.server], text);
