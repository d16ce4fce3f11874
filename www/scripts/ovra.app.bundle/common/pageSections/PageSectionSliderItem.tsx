import { PageSectionSliderDialog } from '../components/slider/PageSectionSliderDialog';
import { EditorItem } from './EditorItem';
import type { SectionRowProps } from './PageSectionItem';

type PageSectionSliderItemProps = SectionRowProps & {
  value: number;
  min?: number;
  max?: number;
  step?: number;
  /** Puts the number into words, for the row or for the dialog. */
  formatLabel?: (value: number, forDialog: boolean) => string;
  /** Called with every new whole number, also while the slider moves. */
  onChange?: (value: number) => void;
  /** Called when the user has closed the dialog. */
  onClose?: () => void;
};

/** A row that shows a number, and lets it be changed with a slider. */
export function PageSectionSliderItem({
  value,
  min,
  max,
  step,
  formatLabel = (number) => (number === 0 ? '' : String(number)),
  onChange,
  onClose,
  ...item
}: PageSectionSliderItemProps) {
  return (
    <EditorItem
      {...item}
      value={String(value)}
      drawEditor={(close) => (
        <PageSectionSliderDialog
          header={KZ._(item.name)}
          label={formatLabel(value, true)}
          min={min}
          max={max}
          step={step}
          value={value}
          onChange={(moved) => {
            const rounded = Math.round(moved);
            if (rounded !== value) onChange?.(rounded);
          }}
          onDismiss={() => {
            close();
            onClose?.();
          }}
        />
      )}
    >
      {formatLabel(value, false)}
    </EditorItem>
  );
}
