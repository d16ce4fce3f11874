import { SliderDialog, type SliderDialogProps } from './SliderDialog';

type PageSectionSliderDialogProps = Omit<SliderDialogProps, 'title' | 'defaultValue'> & {
  header?: string;
  value?: number;
};

/** The dialog in which a row of a settings page has its number changed. */
export const PageSectionSliderDialog = ({ header, value, ...slider }: PageSectionSliderDialogProps) => (
  <SliderDialog {...slider} title={header} defaultValue={value} />
);
