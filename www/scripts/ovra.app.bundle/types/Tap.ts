import type * as KZWEB2 from '../../api-v2';

/** What a tap has a recorder do something with: a door, a zone and the like, or a soft trigger. */
export type TappedItem = KZWEB2.SecurityIntegrationsDeviceSensor | KZWEB2.Trigger;

/** What the user was offered, and has tapped. Each tap is a record of its own. */
export type Tap<Item extends TappedItem = TappedItem> = {
  readonly item: Item;
  /** One of `KZWEB2.securityIntegrationsSensorAction`; of `KZWEB2.triggerState` for a trigger. */
  readonly action: number;
  /** In seconds, 0 for an action without an end; the sensor's own when it isn't given. */
  readonly duration?: number;
  /** Whether the item stood that way before, so that its state tells nothing of the tap. */
  readonly isNothingNew?: boolean;
};

/**
 * How far a tap has come that isn't over. `waiting`: nothing has been sent yet, since the recorder or a log-in is awaited.
 * `asked`: the user is to log in first. `sent`: there is no answer yet. `taken`: it lasts, as that of a trigger which is held on.
 */
export type TapStage = 'waiting' | 'asked' | 'sent' | 'taken';

/** Why a tap has come to nothing. `unsent`: it never left. `unanswered`: it may have been carried out. */
export type TapFailure = 'unsent' | 'refused' | 'unanswered';
