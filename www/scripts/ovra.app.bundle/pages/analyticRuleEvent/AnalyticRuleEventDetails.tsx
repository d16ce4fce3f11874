/*
 * Shows one event of an analytic rule as a list of facts, with the recorded picture and ways to
 * live view and search above it if the source is a camera. The source is looked up in the stores
 * from the event's server, type and id, and goes both to the rows and to the camera section. The
 * section learns from the image when there is video, and only then lets the user search.
 */
import { useEffect, useMemo, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import BookmarkingActions from '../../actions/BookmarkingActions';
import { TextButton } from '../../common/buttons/TextButton';
import { List } from '../../common/list/List';
import { useStores } from '../../libs/useStores';
import { getPageVideoContentSize } from '../../libs/video/VideoUtils';
import { usePageDimensions } from '../../modals/usePageDimensions';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { may } from '../../stores/aggregators/may';
import BookmarkingStore from '../../stores/BookmarkingStore';
import CameraStore from '../../stores/CameraStore';
import { toCamera } from '../../types/Camera';
import { getCameraKey } from '../../types/StoreUtils';
import { searchAround } from '../../utils/search/searchAround';
import { showLists } from '../../utils/showLists';
import { showCameraAlone } from '../../utils/showOnLive';
import styles from './AnalyticRuleEventDetails.module.css';
import { AnalyticRuleEventImage } from './AnalyticRuleEventImage';
import { type EventSource, listEventRows } from './listEventRows';
import { readBoundingBox } from './readBoundingBox';

const LIST_ID = 'analytic-rule-event';

/** The most of the page's height that the picture takes: the rest is for what the event tells. */
const MAX_SHARE_OF_HEIGHT = 0.5;

export function AnalyticRuleEventDetails({ event }: { event: AnalyticRuleEvent }) {
  const source = useStores(() => findSource(event));
  const rows = useStores(() => listEventRows(event, source, BookmarkingStore.getCases()));
  // Cases are needed only to put names to people, so an event without a filled PersonKey starts no
  // fetch. What showLists returns becomes the effect's cleanup, which runs when the event changes
  // or the page closes.
  useEffect(() => {
    // Any recorder may have the case about a person, and others may have made or renamed it since the start.
    const tellsOfPerson = event.metadata.some(({ key, value }) => key === 'PersonKey' && value);
    return tellsOfPerson ? showLists([BookmarkingActions.fetchCases]) : undefined;
  }, [event]);
  // The key joins camera and event time, so another event mounts a new CameraSection. Without it,
  // isVideoAvailable would stay true from the event before and Search would be open too early.
  return (
    <>
      {source instanceof KZWEB2.Camera && (
        <CameraSection
          key={`${getCameraKey(source)} ${event.time.getTime()}`}
          event={event}
          source={source}
        />
      )}
      <List id={LIST_ID} items={rows} />
    </>
  );
}

/** What the rule has watched or listened to, once its recorder has listed it. */
function findSource({ rule: { server }, sourceType, sourceId }: AnalyticRuleEvent): EventSource | undefined {
  // Compares with undefined rather than testing for a falsy value, so that an id of 0 still counts
  // as an id.
  if (!server || sourceId === undefined) return undefined;
  const { camera, audio } = KZWEB2.analyticRuleSourceType;
  if (sourceType === camera) return CameraStore.getSourceCameraById(server, sourceId);
  // A type that is neither camera nor audio ends as undefined too, which the list tells as a
  // source that wasn't found.
  return sourceType === audio ? AudioDeviceStore.getAudioDevice(server, sourceId) : undefined;
}

type CameraSectionProps = { event: AnalyticRuleEvent; source: KZWEB2.Camera };

/** What the camera has recorded, and where to see more of it. */
function CameraSection({ event, source }: CameraSectionProps) {
  const camera = useMemo(() => toCamera(source), [source]);
  const size = getPageVideoContentSize(usePageDimensions(), MAX_SHARE_OF_HEIGHT);
  // The drawing effect of the image depends on this value, so it is kept for as long as the event
  // is the same.
  const boundingBox = useMemo(() => readBoundingBox(event), [event]);
  // Set once by onImageLoaded and never set back here; a new event starts at false through the key
  // given by the parent.
  const [isVideoAvailable, setIsVideoAvailable] = useState(false);
  const { canWatch, canSearch } = useStores(() => ({
    canWatch: may('watch', camera),
    canSearch: may('search', camera),
  }));
  return (
    <>
      <div className={styles.stage}>
        <AnalyticRuleEventImage
          source={source}
          times={event}
          boundingBox={boundingBox}
          {...size}
          onImageLoaded={() => setIsVideoAvailable(true)}
        />
      </div>
      <div className={styles.buttons} style={{ width: size.width }}>
        {canWatch && <TextButton onTap={() => showCameraAlone(camera)}>{KZ._('View in live')}</TextButton>}
        {canSearch && (
          <TextButton disabled={!isVideoAvailable} onTap={() => searchAround([camera], event.time)}>
            {KZ._('Search')}
          </TextButton>
        )}
      </div>
    </>
  );
}
