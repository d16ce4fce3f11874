import { associationLabel, associationType, overlayPosition, overlayStyle } from '../head/associationTypes';
import { fontColor } from '../head/fonts';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import type { Camera } from '../video';
import { FontInfo } from './FontInfo';

/** One thing that belongs with a camera, such as a microphone, a soft trigger or a door. */
export class AssociationItem {
  /**
   * @param position its place among the camera's items, from 0
   * @param statusOnly whether it only shows its state, and can't be switched
   * @param extra says more where the id alone doesn't name the item
   */
  constructor(
    readonly id: ItemId,
    readonly type: number = associationType.none,
    readonly position = 0,
    readonly statusOnly = false,
    readonly extra: number | null = null,
  ) {}
}

/** What a recorder relates to one camera, and how that is shown over the camera's picture. */
export class Association {
  /**
   * @param camera null while it isn't known
   * @param opacity from 0, transparent, to 100
   */
  constructor(
    readonly server: Server,
    public camera: Camera | null,
    readonly guid = '',
    readonly items: readonly AssociationItem[] = [],
    readonly label: number = associationLabel.unknown,
    readonly style: number = overlayStyle.unknown,
    readonly position: number = overlayPosition.unknown,
    readonly bgColor: number = fontColor.unknown,
    readonly opacity = 50,
    readonly fontInfo = new FontInfo(),
  ) {}
}
