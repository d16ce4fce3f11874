import { SerialProfileRuleFieldPositions, SerialProfileRuleOperatorTypes } from '../head/serialTypes';
import type { ItemId } from '../ItemId';
import type { SerialProfile } from './SerialProfile';

/** A piece of recorded text. */
export class SerialStoredData {
  constructor(
    readonly data = '',
    readonly start: Date | null = null,
    readonly end: Date | null = null,
  ) {}
}

/** A text that is looked for in what comes. */
export class SerialProfileKeyword {
  constructor(
    readonly profile: SerialProfile,
    readonly id: ItemId,
    readonly match = '',
    readonly enabled = false,
  ) {}
}

/** Hides the lines that have a text. */
export class SerialProfileLineMask {
  /**
   * @param live whether it holds for live text
   * @param search whether it holds for recorded text
   */
  constructor(
    readonly profile: SerialProfile,
    readonly match = '',
    readonly live = false,
    readonly search = false,
  ) {}
}

/** Puts one text in the place of another. */
export class SerialProfileReplacement {
  /**
   * @param live whether it holds for live text
   * @param search whether it holds for recorded text
   */
  constructor(
    readonly profile: SerialProfile,
    readonly match = '',
    readonly replace = '',
    readonly live = false,
    readonly search = false,
  ) {}
}

/** One comparison of a rule: that of the value beside the name of a field. */
export class SerialProfileRulePattern {
  /**
   * @param position whether the value stands before or after the field's name
   * @param op one of `SerialProfileRuleOperatorTypes`
   */
  constructor(
    readonly id: ItemId,
    readonly position: number = SerialProfileRuleFieldPositions.Before,
    readonly field = '',
    readonly op: number = SerialProfileRuleOperatorTypes.Equal,
    readonly value = '',
  ) {}
}

/** Raises an event when the text fits its patterns. */
export class SerialProfileRule {
  constructor(
    readonly profile: SerialProfile,
    readonly id: ItemId,
    readonly name: string,
    readonly patterns: readonly SerialProfileRulePattern[] = [],
  ) {}
}
