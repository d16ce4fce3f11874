/*
 * Draws one `Sample` for each entry of `awkwardTexts`: `children` turns the text into a widget,
 * and the entry's key gives the sample its name, as in `Text: long`.
 */
import type { ReactNode } from 'react';
import { awkwardTexts } from './awkwardTexts';
import { Sample, type SampleProps } from './Sample';

type AwkwardSamplesProps = Omit<SampleProps, 'name' | 'children'> & { children: (text: string) => ReactNode };

/** A widget with each of the awkward texts. */
export const AwkwardSamples = ({ children, ...place }: AwkwardSamplesProps) =>
  Object.entries(awkwardTexts).map(([name, text]) => (
    <Sample key={name} {...place} name={`Text: ${name}`}>
      {children(text)}
    </Sample>
  ));
