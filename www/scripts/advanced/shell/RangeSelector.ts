/*
 * Keeps a number for one named selector and ties it to an input field, two buttons and the bus.
 * Steps pass through `#step` and typed text through `#read`, and both end in `#apply`, which
 * stores the value, writes it to the field and publishes `rangeSelectorChanged`. The first value
 * and the answers to `getRangeSelectorValue` go out as `rangeSelectorValue` instead.
 */
import { clamp } from 'es-toolkit';
import { publish, subscribe } from '../core/bus';
import { clearTextSelection, elementOf, type Place } from '../core/elements';
import type { SelectorName } from '../core/messages';

const defaults = { initialValue: 0, incrementAmount: 1, minValue: 0, maxValue: 100 };

export type RangeSelectorConfig = Partial<typeof defaults> & {
  name: SelectorName;
  increase?: Place;
  decrease?: Place;
  input?: Place;
};

/** A number between two bounds, with a button for each direction. The arrow keys change it as well. */
export class RangeSelector {
  readonly #config: RangeSelectorConfig & typeof defaults;
  readonly #field: HTMLInputElement;
  #value: number;

  constructor(config: RangeSelectorConfig) {
    this.#config = { ...defaults, ...config };
    const { name, increase, decrease, input, initialValue, incrementAmount } = this.#config;
    this.#field = elementOf(input) as HTMLInputElement;
    this.#value = initialValue;
    publish('rangeSelectorValue', name, this.#value);

    const step = (direction: 1 | -1) => this.#step(direction * incrementAmount);
    elementOf(increase).addEventListener('click', () => step(1));
    elementOf(decrease).addEventListener('click', () => step(-1));
    this.#field.addEventListener('change', () => this.#apply(this.#read()));
    this.#field.addEventListener('keydown', (event) => {
      if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
      // Otherwise the browser would also move the caret or step a number field by itself.
      event.preventDefault();
      step(event.key === 'ArrowUp' ? 1 : -1);
    });

    // Selectors share the same messages, so each one answers to its own name only.
    const mine = (act: () => void) => (wanted: SelectorName) => {
      if (wanted === name) act();
    };
    subscribe(
      'increaseRangeSelector',
      mine(() => step(1)),
    );
    subscribe(
      'decreaseRangeSelector',
      mine(() => step(-1)),
    );
    subscribe(
      'getRangeSelectorValue',
      mine(() => publish('rangeSelectorValue', name, this.#value)),
    );
    subscribe('setRangeSelector', (wanted, value) => {
      if (wanted === name) this.#apply(value);
    });
  }

  #step(amount: number): void {
    const { minValue, maxValue } = this.#config;
    const value = this.#value + amount;
    // A step that would pass a bound is dropped, not shortened: at 95 with steps of 10 and a
    // maximum of 100, the value stays 95.
    if (amount > 0 ? value > maxValue : value < minValue) return;
    clearTextSelection(); // fast clicks select words
    this.#apply(value);
  }

  /** What the user has typed, as far as it begins with a number. */
  #read(): number {
    const { initialValue, minValue, maxValue } = this.#config;
    const typed = Number.parseInt(this.#field.value, 10);
    // With the defaults, `150` becomes 100 and an empty field 0.
    return Number.isNaN(typed) ? initialValue : clamp(typed, minValue, maxValue);
  }

  #apply(value: number): void {
    this.#value = value;
    // Shows the clamped number in place of the typed one; setting it from here fires no `change`
    // event.
    this.#field.value = `${value}`;
    publish('rangeSelectorChanged', this.#config.name, value);
  }
}
