import { administer } from '../admin/administer';
import { analyticRuleSourceType, eventMetadataValueType } from '../head/eventTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Server } from '../Server';

/** The camera that a rule watches. */
export class AssociatedCameraSource {
  readonly type = analyticRuleSourceType.camera;

  constructor(readonly id: ItemId) {}
}

/** The audio device that a rule listens to. */
export class AssociatedAudioSource {
  readonly type = analyticRuleSourceType.audio;

  constructor(readonly id: ItemId) {}
}

/** Red, green, blue and alpha. */
type Colour = readonly number[];

/** The colours in which the shapes of a rule's events are drawn over the picture. */
export class AnalyticRuleOSDConfig {
  constructor(
    readonly backgroundColor: Colour = [0, 0, 0, 0],
    readonly borderColor: Colour = [0, 0, 0, 0],
  ) {}
}

/** One piece of metadata that the events of a rule may carry. */
export class EventMetadataTemplate {
  constructor(
    readonly key = '',
    readonly valueType: number = eventMetadataValueType.unknown,
  ) {}
}

/** A rule by which a recorder's analytics raise events, such as a crossed line. */
export class AnalyticRule {
  readonly server: Server | null;
  readonly id: number;
  /** The device that the rule is attached to, which needn't be the one it watches. */
  readonly deviceId: number;
  readonly sourceId: AssociatedCameraSource | AssociatedAudioSource | null;
  readonly name: string;
  readonly osdConfig: AnalyticRuleOSDConfig | null;
  readonly metadataEnabled: boolean;
  readonly metadataTemplates: readonly EventMetadataTemplate[];

  /** Recorders send null and 0 for what a rule doesn't have, so every empty value takes the default. */
  constructor(
    server?: Server | null,
    id?: number | null,
    deviceId?: number | null,
    sourceId?: AssociatedCameraSource | AssociatedAudioSource | null,
    name?: string | null,
    osdConfig?: AnalyticRuleOSDConfig | null,
    metadataEnabled?: boolean | null,
    metadataTemplates?: readonly EventMetadataTemplate[] | null,
  ) {
    this.server = server || null;
    this.id = id || 0;
    this.deviceId = deviceId || 0;
    this.sourceId = sourceId || null;
    this.name = name || '';
    this.osdConfig = osdConfig || null;
    this.metadataEnabled = metadataEnabled || false;
    this.metadataTemplates = metadataTemplates || [];
  }

  /** @param clientId what `PushNotification.registerClient` has given */
  pushNotificationSubscribe(callback: Callback, clientId: string): void {
    administer(callback, (calls) => calls.changeRulePush(this, 'POST', callback, clientId));
  }

  pushNotificationUnsubscribe(callback: Callback, clientId: string): void {
    administer(callback, (calls) => calls.changeRulePush(this, 'DELETE', callback, clientId));
  }
}
