import { useState } from 'react';
import { PageSectionSliderDialog } from '../components/slider/PageSectionSliderDialog';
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
  min,
  max,
  step,
  formatLabel = (number) => (number === 0 ? '' : String(number)),
  disabled,
  onChange,
  className,
}: PageSectionSliderItemProps) {
  const [isEditing, setIsEditing] = useState(false);
  return (
    <>
      <PageSectionEditableItem
        name={name}
        value={String(value)}
        disabled={disabled}
        onTap={() => setIsEditing(true)}
        className={className}
      >
        {formatLabel(value, false)}
      </PageSectionEditableItem>
      {isEditing && (
        <PageSectionSliderDialog
          header={KZ._(name)}
          label={formatLabel(value, true)}
          min={min}
          max={max}
          step={step}
          value={value}
          onChange={(moved) => {
            const rounded = Math.round(moved);
            if (rounded !== value) onChange?.(rounded);
          }}
          onDismiss={() => setIsEditing(false)}
        />
      )}
    </>
  );
}
