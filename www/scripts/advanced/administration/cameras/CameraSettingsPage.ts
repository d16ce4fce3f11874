/*
 * Fills the head of a camera's page with its name, device data and picture format, runs a live
 * preview beside it and hands the rest to tabs. Two lifetimes matter: the frame size and the tabs
 * are tied to the page as a whole, while the bus subscriptions, the preview and its observer last
 * for one showing and end with the signal given to `#follow`. All text goes through `#write`,
 * which also hides lines that have nothing to say.
 */
import { formatString } from '@brinmoor/localization/formatString';
import { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { ItemId } from '../../../api-v2/ItemId';
import { parseRtspIpAddress } from '../../../api-v2/util/streamAddress';
import { Camera } from '../../../api-v2/video/Camera';
import { subscribe } from '../../core/bus';
import { partOf } from '../../core/elements';
import { numberText } from '../../core/numberText';
import { _ } from '../../core/texts';
import { keyOf } from '../../items/keyOf';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { maskPassword } from '../devices/address';
import { Followed } from '../Followed';
import { nameSystem } from '../nameSystem';
import { PreviewPanel } from '../PreviewPanel';
import { Tabs } from '../Tabs';
import { previewSize, resolutionText } from './pictureFormat';
import { previewKeyOf } from './previewKeyOf';

/** Shows one camera and what is known of it, above the tabs in which it is set up. */
export class CameraSettingsPage {
  readonly #page: ConfigPage;
  readonly #video: HTMLElement;
  readonly #preview: PreviewPanel;

  constructor(page: ConfigPage, camera: Camera) {
    const { container } = page;
    this.#page = page;
    this.#video = partOf(container, '.video');
    this.#preview = new PreviewPanel(this.#video, previewKeyOf);
    nameSystem(page);
    page.whileShown((until) => this.#follow(until));
    new Followed<number>(page, new SubscriptionManager(page.ending), {
      topic: pubSubTopic.avgFrameSize,
      ids: [camera],
      read: (_server, callback) => camera.config.getAverageFrameSize(callback),
      pick: (_id: ItemId, size: number) => size,
      // The fraction is cut off, not rounded: 20480.7 is shown as 20480.
      show: (size) => this.#write('avgImageSize', formatString(_('{0} Bytes'), [Math.trunc(size)])),
      onFailure: () => {}, // it is missing, and everything else works
    });
    // The tabs get the system's id and the camera, unlike the page itself, whose parameters are
    // the device and the camera.
    new Tabs({
      page,
      tabs: partOf(container, '.tabs'),
      content: partOf(container, '.tabContent'),
      parameters: [page.systemId, camera],
    });
  }

  #follow(until: AbortSignal): void {
    // The parameters are untyped, so their order and classes are checked here. With anything else
    // the head stays unfilled and no preview starts.
    const [device, camera] = this.#page.parameters;
    if (!(device instanceof DeviceConfig && camera instanceof Camera)) return;
    const draw = () => this.#draw(device, camera);
    draw();
    // These events come for every system, so each is matched to this camera's own. They only say
    // when to draw: the values are read again from the same two objects.
    subscribe('serverCamerasUpdated', ({ id }) => void (id === camera.server.id && draw()), until);
    subscribe('deviceListRetrieved', (_devices, { id }) => void (id === camera.server.id && draw()), until);
    subscribe('cameraOsdRetrieved', (_osd, read) => void (keyOf(read) === keyOf(camera) && draw()), until);

    const show = () => {
      const { clientWidth: width, clientHeight: height } = this.#video;
      this.#preview.show(camera, previewSize({ width, height }, camera.resolution, device.videoStandard));
    };
    show();
    // The preview's size depends on the space it has, so it is shown anew whenever that changes.
    const observer = new ResizeObserver(show);
    observer.observe(this.#video);
    until.addEventListener(
      'abort',
      () => {
        // The observer stops first, so that no later resize can start the preview again after its
        // end.
        observer.disconnect();
        this.#preview.end();
      },
      { once: true },
    );
  }

  #draw(device: DeviceConfig, { name, resolution, frameRate }: Camera): void {
    const { type, model, macAddress, firmware, videoStandard } = device;
    this.#write('cameraName', formatString(_('{0} Settings'), [name]));
    this.#write('fieldsetTitle', `${type} ${model}`);
    this.#write('ipAddress', addressOf(device));
    this.#write('macAddress', macAddress);
    this.#write('firmware', firmware);
    this.#write('resolution', resolution ? resolutionText(resolution, videoStandard) : '');
    // A negative rate means that it isn't known, and the line is hidden. A rate of 0 is still
    // shown.
    this.#write('imageRate', frameRate < 0 ? '' : formatString(_('{0} fps'), [numberText(frameRate)]));
  }

  /** What isn't known has no line. */
  #write(place: string, text: string): void {
    // Text that is the same is left alone, which keeps a selection the user has made in it. A
    // title's own line is never the one hidden.
    const element = partOf(this.#page.container, `.${place}`);
    if (element.textContent !== text) element.textContent = text;
    element.closest('.line:not(.title)')?.classList.toggle('hide', text === '');
  }
}

function addressOf({ type, hostName }: DeviceConfig): string {
  // The empty name is dealt with first, whatever the type. An RTSP address that can't be parsed
  // gives an empty text, which hides the line.
  if (hostName === '') return _('Local to server');
  return type === 'RTSP' ? (parseRtspIpAddress(hostName) ?? '') : maskPassword(hostName);
}
