import { Delay, JpegViewer } from '@brinmoor/renderer/parts';
import type { Subscription } from '../../../api-v2/channel/Subscription';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import { SocketItem } from './SocketItem';
import { subscribeVideo } from './subscribeVideo';
import type { VideoSource } from './VideoItem';

/** Shows a camera from the JPEG frames that the web service pushes. */
export class SocketJpegItem extends SocketItem {
  protected override play(source: VideoSource, signal: AbortSignal): Promise<void> {
    const viewer = new JpegViewer({
      signal,
      speed: 1,
      show: (picture) => this.show(picture, this.shapeOf(picture)),
      showNothing: () => this.showNothing(),
      skip: () => {}, // the next frame may be whole again, and a picture that gets old says so
      fail: () => {},
    });
    const delay = new Delay();
    const onFrame = (_subscription: Subscription, _camera: string, jpeg: Blob, date: Date) => {
      const time = date.getTime();
      const now = performance.now();
      delay.note(time, now);
      if (source !== 'live' || !delay.isTooLong(time, now)) viewer.show(jpeg, time);
    };
    return subscribeVideo(pubSubTopic.videoJPEG, this.config.item, source, onFrame, signal);
  }
}
