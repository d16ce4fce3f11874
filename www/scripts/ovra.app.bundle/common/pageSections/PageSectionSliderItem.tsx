import { PageSectionEditableItem } from './PageSectionEditableItem';

type PageSectionSliderItemProps = {
  /** Translated or not. */
  name: string;
  value: number;
  min?: number;
  max?: number;
  step?: number;
  /** Puts the number into words, for the row or for the dialog. */
  formatLabel?: (value: number, forDialog: boolean) => string;
  disabled?: boolean;
  /** Called with every new whole number, also while the slider moves. */
  onChange?: (value: number) => void;
  className?: string;
};

/** A row that shows a number, and lets it be changed with a slider. */
export function PageSectionSliderItem({
  name,
  value,
  formatLabel = (number) => (number === 0 ? '' : String(number)),
  disabled,
  className,
}: PageSectionSliderItemProps) {
  return (
    <PageSectionEditableItem name={name} value={String(value)} disabled={disabled} className={className}>
      {formatLabel(value, false)}
    </PageSectionEditableItem>
  );
}
