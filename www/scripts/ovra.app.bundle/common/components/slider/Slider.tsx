export type SliderProps = {
  min: number;
  max: number;
  step: number;
  /** Where the handle stands. */
  defaultValue: number;
  /** Called with every value that the handle passes. */
  onUpdate?: (value: number) => void;
  /** Called with the value at which a movement ends. */
  onChange?: (value: number) => void;
  /** Shows the value above the handle while it moves. */
  showTooltip?: boolean;
  /** The name that a screen reader says. */
  label?: string;
  /** The value in words, for a screen reader: "50%". */
  valueText?: string;
  className?: string;
};

/** Picks a number from a range with one handle. */
export function Slider({ min, max, step, defaultValue, onUpdate, label, className }: SliderProps) {
  return (
    <input
      type="range"
      className={className}
      aria-label={label}
      min={min}
      max={max}
      step={step}
      value={defaultValue}
      onChange={({ target }) => onUpdate?.(target.valueAsNumber)}
    />
  );
}
