import { PlaybackState } from '@brinmoor/renderer';
import type { ReactElement } from 'react';
import { Icons } from '../../common/icons/Icons';
import { type RequestStatusType, RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { NothingFound } from './NothingFound';
import { FetchingIcon, PanelIcon, PanelTextIcon, SpinnerIcon } from './PanelIcons';
import { SourcePanelContent } from './SourcePanelContent';
import { StreamPanelContent } from './StreamPanelContent';

const isDisabled = (camera: Camera) => recorderCameraOf(camera)?.disabled === true;

/** What a panel shows whose camera is switched off or out of reach. */
export const disabledPanelContent = (): ReactElement => (
  <SourcePanelContent disabled content={<PanelIcon icon={Icons.videoOff} />} />
);

/** What a live panel shows that plays nothing: no camera, one that is switched off, or any while there is no network. */
export function liveSourcePanelContent(camera?: Camera, scrollView = false): ReactElement {
  if (!camera) {
    return <SourcePanelContent isScrollView={scrollView} content={<PanelIcon icon={Icons.add} />} />;
  }
  if (isDisabled(camera)) return disabledPanelContent();
  const content = <PanelTextIcon icon={Icons.videoOff} iconText={KZ._('Network error')} />;
  return <SourcePanelContent error isScrollView={scrollView} content={content} />;
}

/** What a live panel shows whose camera sends no picture now, and why, where that is known. */
export const darkPanelContent = (reason = KZ._('No video')): ReactElement => (
  <StreamPanelContent content={<PanelTextIcon icon={Icons.videoOff} iconText={reason} />} />
);

/** What a display shows where others have sent nothing: a tap does nothing there. */
export const unusedPanelContent = (): ReactElement => <SourcePanelContent isExpected />;

/** What a live panel shows whose camera has yet to be listed by its recorder, or whose turn to play has yet to come. */
export const expectedPanelContent = (cameraName?: string): ReactElement => (
  <SourcePanelContent isExpected content={<SpinnerIcon iconText={cameraName} />} />
);

/** What a live panel shows that gets no video from its recorder, and why. */
export const missingPanelContent = (reason: string): ReactElement => (
  <SourcePanelContent isExpected content={<PanelTextIcon icon={Icons.videoOff} iconText={reason} />} />
);

/** What a panel of a search shows while there is nothing to play. */
export function searchSourcePanelContent(
  camera: Camera | undefined,
  searchRequestState: RequestStatusType,
): ReactElement {
  const isPending = searchRequestState === RequestStatusTypes.pending;
  const fetching = <FetchingIcon />;
  if (!camera) {
    return <SourcePanelContent content={isPending ? fetching : <PanelIcon icon={Icons.videoOff} />} />;
  }
  if (isDisabled(camera)) return disabledPanelContent();
  switch (searchRequestState) {
    case RequestStatusTypes.pending:
      return <SourcePanelContent isExpected content={fetching} />;
    case RequestStatusTypes.noResults:
      return <SourcePanelContent isExpected content={<NothingFound camera={camera} />} />;
    case RequestStatusTypes.failed:
    case RequestStatusTypes.timedOut:
      return <SourcePanelContent error content={<PanelIcon icon={Icons.error} />} />;
    default:
      return <SourcePanelContent />;
  }
}

/**
 * What lies over the video of a panel that doesn't play as it should.
 *
 * @param searched the camera, where the panel plays a recording
 */
export function liveStreamPanelContent(playbackState: PlaybackState, searched?: Camera): ReactElement {
  const buffering = <StreamPanelContent content={<SpinnerIcon iconText={KZ._('Video is buffering')} />} />;
  const explain = (icon: string, iconText: string, error = false) => (
    <StreamPanelContent error={error} content={<PanelTextIcon icon={icon} iconText={iconText} />} />
  );
  const nothing = searched && <StreamPanelContent content={<NothingFound camera={searched} />} />;
  switch (playbackState) {
    case PlaybackState.awaiting:
    case PlaybackState.noVideo:
      return buffering;
    case PlaybackState.retrievalError:
      return explain(Icons.videoNone, KZ._('Network error'));
    case PlaybackState.timeout:
      return explain(Icons.videoNone, KZ._('Timed out retrieving video'));
    case PlaybackState.noVideoAvailable:
      return nothing ?? explain(Icons.videoNone, KZ._('Timed out retrieving video'));
    case PlaybackState.sourcesExhausted:
      return explain(Icons.videoNone, KZ._('Cannot find video source'), true);
    case PlaybackState.noSource:
      return nothing ?? explain(Icons.error, KZ._('No Video Available'));
    default:
      return searched ? <StreamPanelContent /> : explain(Icons.error, KZ._('Unknown error'));
  }
}
