import {
  LegacySearchPlayerGroup,
  type LegacySearchPlayerGroupProps,
} from '@brinmoor/renderer/LegacySearchPlayerGroup';
import type { ReactNode } from 'react';

type LegacyRecordingProps = Omit<LegacySearchPlayerGroupProps, 'children'> & {
  /** No children: they would be drawn before this is loaded, and take the recording for live video. */
  content: ReactNode;
};

/** The panels of a search on an older web service, which plays it by itself. */
export const LegacyRecording = ({ content, ...playback }: LegacyRecordingProps) => (
  <LegacySearchPlayerGroup {...playback}>{content}</LegacySearchPlayerGroup>
);
