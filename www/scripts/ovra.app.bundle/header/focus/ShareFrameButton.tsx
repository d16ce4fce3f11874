import { type Clock, deviceClock } from '@brinmoor/recordings';
import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { messageBodyForFrame } from '../../libs/EmailUtils';
import { Logger } from '../../libs/Logger';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import FrameStore from '../../stores/FrameStore';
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
    const failureText = isDesktop ? KZ._('Unable to save image.') : KZ._('Unable to share image.');
    void shareFrame(groupId, slot, failureText);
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

type Taken = { picture: HTMLCanvasElement; time: Date };

type WantedFrame = {
  camera: Camera;
  /** As the user has seen it: a moment later the panel may show another camera. */
  seen: Taken;
  isRecorded: boolean;
  /** By which its time stands on the video. */
  clock: Clock;
  /** Whether the user is still where they have asked for it. */
  isAwaited: () => boolean;
  /** Ends its loading. */
  loading: AbortController;
};

/** What the share sheet is to show, while that is being loaded. Until then, another picture may take its place. */
let wanted: WantedFrame | undefined;

async function shareFrame(groupId: string, slot: number, failureText: string): Promise<void> {
  const before = wanted;
  if (!before && ApplicationStore.isSharing()) return;
  try {
    const frame = takeFrame(groupId, slot);
    if (!frame || (before?.isAwaited() && isSame(frame, before))) return;
    wanted = frame;
    before?.loading.abort();
    if (!before) await handOverFiles(loadWanted());
  } catch (reason) {
    logger.error('Share frame failed', reason);
    ApplicationActions.showMessageDialog({ title: KZ._('Alert'), message: failureText });
  }
}

function takeFrame(groupId: string, slot: number): WantedFrame | undefined {
  const shown = FrameStore.getFrameInfoForSlot(groupId, slot);
  if (!shown) return undefined;
  const isRecorded = groupId === PanelGroupTypes.search;
  const place = findPlace(groupId);
  return {
    // A picture that stands still doesn't tell when its camera has got another name.
    camera: PanelStore.getCameraForSlot(groupId, slot)?.camera ?? shown.item,
    seen: { picture: copyFrame(shown.frame), time: shown.time },
    isRecorded,
    clock: isRecorded ? SearchStore.getClock() : deviceClock,
    isAwaited: () => findPlace(groupId) === place,
    loading: new AbortController(),
  };
}

/** The page, and the panel in focus there. */
const findPlace = (groupId: string) =>
  `${ApplicationStore.getCurrentPageInfo().pageId} ${PanelStore.getFocusCamera(groupId)?.slot}`;

/** Whether a tap repeats the one before. A live picture is another one each time, though nobody means that. */
const isSame = ({ camera, isRecorded, seen }: WantedFrame, before: WantedFrame): boolean =>
  camera.key === before.camera.key && (!isRecorded || seen.time.getTime() === before.seen.time.getTime());

/** Gives the picture that is wanted by the time when it has come; none to who has gone on to something else. */
async function loadWanted(): Promise<HandedFile[]> {
  const frame = wanted;
  if (!frame) return [];
  const [files] = await Promise.allSettled([makeFiles(frame)]);
  if (frame !== wanted) return loadWanted();
  wanted = undefined;
  if (files.status === 'rejected') throw files.reason;
  return frame.isAwaited() ? files.value : [];
}

async function makeFiles(frame: WantedFrame): Promise<HandedFile[]> {
  const { camera, clock, isRecorded, loading } = frame;
  const taken = await (isRecorded ? takeRecorded(frame) : takeLive(frame));
  loading.signal.throwIfAborted();
  return Promise.all(
    taken.map(async ({ picture, time }) => ({
      content: await toPng(picture),
      title: camera.name,
      time,
      clock,
      extension: 'png',
      mimeType: FRAME_MIME_TYPE,
      message: messageBodyForFrame({ item: camera, time }, clock),
    })),
  );
}

/* Panels get pictures of their own size, in which no number plate can be read. */

const takeRecorded = async ({ camera, seen, loading }: WantedFrame): Promise<Taken[]> => [
  { picture: (await loadRecordedFrame(camera, seen.time, loading.signal)) ?? seen.picture, time: seen.time },
];

/** What the user has seen may be over when a larger picture is taken, so that one only comes along. */
async function takeLive({ camera, seen, loading }: WantedFrame): Promise<Taken[]> {
  const larger = await loadLiveFrame(camera, loading.signal);
  return larger && larger.picture.width > seen.picture.width ? [seen, larger] : [seen];
}
