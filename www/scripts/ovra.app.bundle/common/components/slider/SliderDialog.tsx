import { Slider } from './Slider';

export type SliderDialogProps = {
  title?: string;
  /** Stands beside the slider: the value in words. */
  label?: string;
  min?: number;
  max?: number;
  step?: number;
  /** Where the handle stands. */
  defaultValue?: number;
  /** Called with every value that the handle passes, and once more with the one where it ends. */
  onChange: (value: number) => void;
  onDismiss: () => void;
};

/** A slider in a dialog without buttons: what it sets follows the finger. */
export function SliderDialog({
  title,
  label,
  min = 0,
  max = 100,
  step = 1,
  defaultValue = 1,
  onChange,
}: SliderDialogProps) {
  const slider = { min, max, step, defaultValue, onUpdate: onChange, onChange };
  return (
    <div role="dialog" aria-label={title}>
      {label}
      <Slider {...slider} label={title} valueText={label} />
    </div>
  );
}
