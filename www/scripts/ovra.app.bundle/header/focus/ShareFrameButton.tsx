import { type Clock, deviceClock } from '@brinmoor/recordings';
import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { exportDataAsFile, fileNameDateTime } from '../../libs/device/FileUtils';
import { messageBodyForFrame } from '../../libs/EmailUtils';
import { Logger } from '../../libs/Logger';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import FrameStore, { type FrameData } from '../../stores/FrameStore';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import type { OwnedItemProps } from '../OwnedItemProps';
import { ToolbarItem } from '../ToolbarItem';
import { FRAME_MIME_TYPE, frameToBlob } from './SaveImageUtils';

const logger = Logger.getLogger('ShareFrameButton');

type ShareFrameButtonProps = OwnedItemProps & { groupId: string; slot: number };

/** Passes on the picture that a panel shows: by the phone's share sheet, or as a file on a desktop. */
export function ShareFrameButton({ groupId, slot, onTap, ...others }: ShareFrameButtonProps) {
  const isSharing = useStores(ApplicationStore.isSharing);
  const isDesktop = DeviceUtils.isBrowser();
  const shareShown = () => {
    const shown = FrameStore.getFrameInfoForSlot(groupId, slot);
    if (shown && !ApplicationStore.isSharing()) {
      const clock = groupId === PanelGroupTypes.search ? SearchStore.getClock() : deviceClock;
      const failureText = isDesktop ? KZ._('Unable to save image.') : KZ._('Unable to share image.');
      // A picture that stands still doesn't tell when its camera has got another name.
      const item = PanelStore.getCameraForSlot(groupId, slot)?.camera ?? shown.item;
      void shareFrame({ ...shown, item }, clock, failureText);
    }
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={isDesktop ? Icons.save : Icons.share}
      title={isDesktop ? KZ._('Save Frame') : KZ._('Share Frame')}
      active={isSharing || undefined}
      onTap={shareShown}
    />
  );
}

/**
 * The file, its name and its message are made in one step: a moment later the panel may show another camera.
 *
 * @param clock by which its time stands on the video
 */
async function shareFrame(shown: FrameData, clock: Clock, failureText: string): Promise<void> {
  const { item, time } = shown;
  const name = `${item.name}-${fileNameDateTime(time, clock)}.png`;
  const message = messageBodyForFrame(shown, clock);
  ApplicationActions.setSharingState(true); // the share sheet is no pause
  try {
    await exportDataAsFile(await frameToBlob(shown.frame), name, FRAME_MIME_TYPE, { message });
  } catch (reason) {
    logger.error('Share frame failed', reason);
    ApplicationActions.showMessageDialog({ title: KZ._('Alert'), message: failureText });
  } finally {
    ApplicationActions.setSharingState(false);
  }
}
