import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import { applyDigitalPtzSettingsForSlot } from '../view/digitalPtzSettings';
import { AudioDevice } from './AudioDevice';
import { Camera } from './Camera';
import type { Layout } from './Layout';
import { ViewAudioInputInfo, ViewCameraInfo, ViewSlotItem } from './viewItems';

/** A folder of views. The root folder is its own parent. */
export class ViewFolder {
  constructor(
    public id: ItemId = '',
    public name = '',
    public parentId: ItemId = '',
  ) {}
}

/** The older form of a view's content: one entry per panel, null where no camera sits. */
type PanelCameras = (ViewCameraInfo | null)[];

const isPanelCameras = (items: readonly ViewSlotItem[] | PanelCameras): items is PanelCameras =>
  items.some((item) => item instanceof ViewCameraInfo);

const itemsFromCameras = (cameras: PanelCameras): ViewSlotItem[] =>
  cameras.flatMap((info, slot) =>
    info ? [new ViewSlotItem(info.camera, info.serverInstance, Camera, slot, info.digitalPtzType)] : [],
  );

/** More than any view has. A damaged one must not ask for millions. */
const MAX_PANELS = 10_000;

function camerasFromItems(items: readonly ViewSlotItem[], layout: number): PanelCameras {
  const shown = items.filter(({ type }) => type === Camera);
  const panels = layout === -1 ? shown.length : layout;
  const length = Math.min(MAX_PANELS, Math.max(panels, ...shown.map(({ slotIndex }) => slotIndex + 1)));
  return Array.from({ length }, (_, slot) => {
    const item = shown.findLast(({ slotIndex }) => slotIndex === slot);
    if (!item) return null;
    return new ViewCameraInfo(Number.parseInt(`${item.id}`, 10), item.serverInstance, item.digitalPtzType);
  });
}

/**
 * Cameras, maps and a microphone, arranged in panels and kept on a recorder. Whichever form it is built from,
 * a view also offers the other one: `items`, or `cameras` and `audioInput` for older callers.
 */
export class View {
  items: ViewSlotItem[];
  cameras: PanelCameras;
  audioInput: ViewAudioInputInfo | null;

  /**
   * @param layout the number of panels; -1 when not known
   * @param order the view's place in a sorted list
   */
  constructor(
    public name = 'Unnamed',
    public folder: ViewFolder | null = null,
    items?: readonly ViewSlotItem[] | PanelCameras,
    public layout = -1,
    public layoutInfo: Layout | null = null,
    public order = -1,
    audioInput: ViewAudioInputInfo | null = null,
    public description = '',
    public id = '',
  ) {
    if (!items) {
      this.items = [];
      this.cameras = [];
    } else if (isPanelCameras(items)) {
      this.cameras = items;
      this.items = itemsFromCameras(items);
    } else {
      this.items = items.filter((item) => item instanceof ViewSlotItem); // a list of empty panels has no items
      this.cameras = camerasFromItems(this.items, layout);
    }

    const microphone = this.items.find(({ type }) => type === AudioDevice);
    this.audioInput =
      audioInput ?? (microphone ? new ViewAudioInputInfo(microphone.id, microphone.serverInstance) : null);
    if (audioInput && !microphone)
      this.items.push(new ViewSlotItem(audioInput.id, audioInput.serverInstance, AudioDevice));
  }

  /**
   * Has a digital-PTZ view show what is stored for a panel. For older callers: `createDigitalPtzCamera` of a camera
   * does it along the way.
   */
  applyDigitalPtzSettingsForSlot(callback: Callback<[camera: Camera]>, slot: number, camera: Camera): void {
    applyDigitalPtzSettingsForSlot(this, callback, slot, camera);
  }
}
