import { type Clock, deviceClock } from '@brinmoor/recordings';
import { noop } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { messageBodyForFrame } from '../../libs/EmailUtils';
import { Logger } from '../../libs/Logger';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import FrameStore, { type FrameData } from '../../stores/FrameStore';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import type { Camera } from '../../types/Camera';
import { type HandedFile, handOverFiles } from '../../utils/handOverFiles';
import type { OwnedItemProps } from '../OwnedItemProps';
import { ToolbarItem } from '../ToolbarItem';
import { loadLiveFrame } from './loadLiveFrame';
import { loadRecordedFrame } from './loadRecordedFrame';
import { copyFrame, FRAME_MIME_TYPE, toPng } from './SaveImageUtils';

const logger = Logger.getLogger('ShareFrameButton');

type ShareFrameButtonProps = OwnedItemProps & { groupId: string; slot: number };

/** Passes on the picture that a panel shows: by the phone's share sheet, or as a file on a desktop. */
export function ShareFrameButton({ groupId, slot, onTap, ...others }: ShareFrameButtonProps) {
  const isSharing = useStores(ApplicationStore.isSharing);
  const isDesktop = DeviceUtils.isBrowser();
  const shareShown = () => {
    const shown = FrameStore.getFrameInfoForSlot(groupId, slot);
    if (shown) {
      const isRecorded = groupId === PanelGroupTypes.search;
      const clock = isRecorded ? SearchStore.getClock() : deviceClock;
      const failureText = isDesktop ? KZ._('Unable to save image.') : KZ._('Unable to share image.');
      // A picture that stands still doesn't tell when its camera has got another name.
      const item = PanelStore.getCameraForSlot(groupId, slot)?.camera ?? shown.item;
      void shareFrame({ ...shown, item, isRecorded }, clock, failureText);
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

type WantedFrame = FrameData & { isRecorded: boolean };

/** What is on its way to the user: the last picture that they have asked for, and the end of all. */
let latest: WantedFrame | undefined;
let handing = Promise.resolve();

/**
 * Each picture that the user has tapped reaches them, one after the other: it may take half a minute to come, and there is only one
 * share sheet.
 *
 * @param clock by which its time stands on the video
 */
async function shareFrame(shown: WantedFrame, clock: Clock, failureText: string): Promise<void> {
  if (latest ? isSame(shown, latest) : ApplicationStore.isSharing()) return;
  latest = shown;
  const files = makeFiles(shown, clock); // at once, since a live moment is soon over
  files.catch(noop); // the user is told in its turn
  handing = handing.then(() => handOver(files, failureText));
  await handing;
  if (latest === shown) latest = undefined;
}

/** Whether a tap repeats the one before. A live picture is another one each time, though nobody means that. */
const isSame = ({ item, time, isRecorded }: WantedFrame, before: WantedFrame): boolean =>
  item.key === before.item.key &&
  isRecorded === before.isRecorded &&
  (!isRecorded || time.getTime() === before.time.getTime());

async function handOver(files: Promise<HandedFile[]>, failureText: string): Promise<void> {
  try {
    await handOverFiles(files);
  } catch (reason) {
    logger.error('Share frame failed', reason);
    ApplicationActions.showMessageDialog({ title: KZ._('Alert'), message: failureText });
  }
}

async function makeFiles(
  { frame, item, time: shownTime, isRecorded }: WantedFrame,
  clock: Clock,
): Promise<HandedFile[]> {
  const shown = { picture: copyFrame(frame), time: shownTime }; // a moment later the panel may show another camera
  const taken = await (isRecorded ? takeRecorded(item, shown) : takeLive(item, shown));
  return Promise.all(
    taken.map(async ({ picture, time }) => ({
      content: await toPng(picture),
      title: item.name,
      time,
      clock,
      extension: 'png',
      mimeType: FRAME_MIME_TYPE,
      message: messageBodyForFrame({ item, time }, clock),
    })),
  );
}

type Taken = { picture: HTMLCanvasElement; time: Date };

/* Panels get pictures of their own size, in which no number plate can be read. */

const takeRecorded = async (camera: Camera, { picture, time }: Taken): Promise<Taken[]> => [
  { picture: (await loadRecordedFrame(camera, time)) ?? picture, time },
];

/** What the user has seen may be over when a larger picture is taken, so that one only comes along. */
async function takeLive(camera: Camera, shown: Taken): Promise<Taken[]> {
  const larger = await loadLiveFrame(camera);
  return larger && larger.picture.width > shown.picture.width ? [shown, larger] : [shown];
}
