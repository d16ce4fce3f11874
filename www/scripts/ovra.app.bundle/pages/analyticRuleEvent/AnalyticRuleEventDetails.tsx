import { useMemo, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import { TextButton } from '../../common/buttons/TextButton';
import { List } from '../../common/list/List';
import { useStores } from '../../libs/useStores';
import { usePageDimensions } from '../../modals/usePageDimensions';
import { maySearch } from '../../stores/aggregators/maySearch';
import BookmarkingStore from '../../stores/BookmarkingStore';
import CameraStore from '../../stores/CameraStore';
import PermissionsStore from '../../stores/PermissionsStore';
import { type Camera, recorderCameraOf, toCamera } from '../../types/Camera';
import { searchAround } from '../../utils/search/searchAround';
import { showCameraAlone } from '../../utils/showCameraAlone';
import styles from './AnalyticRuleEventDetails.module.css';
import { AnalyticRuleEventImage } from './AnalyticRuleEventImage';
import { getEventImageSize } from './getEventImageSize';
import { listEventRows } from './listEventRows';
import { readBoundingBox } from './readBoundingBox';

const LIST_ID = 'analytic-rule-event';

export function AnalyticRuleEventDetails({ event }: { event: AnalyticRuleEvent }) {
  const camera = useStores([CameraStore], () => findCamera(event));
  const cases = useStores([BookmarkingStore], BookmarkingStore.getCases);
  return (
    <>
      {camera && (
        <CameraSection key={`${camera.key} ${event.time.getTime()}`} event={event} camera={camera} />
      )}
      <List id={LIST_ID} items={listEventRows(event, camera, cases)} />
    </>
  );
}

/** The camera that has seen the event; nothing when that was a microphone, or as long as nobody knows it. */
function findCamera({ rule, sourceType, sourceId }: AnalyticRuleEvent): Camera | undefined {
  if (sourceType !== KZWEB2.analyticRuleSourceType.camera || !rule.server || sourceId === undefined) return;
  const source = CameraStore.getSourceCameraById(rule.server, sourceId);
  return source && toCamera(source);
}

type CameraSectionProps = { event: AnalyticRuleEvent; camera: Camera };

/** What the camera has recorded, and where to see more of it. */
function CameraSection({ event, camera }: CameraSectionProps) {
  const size = getEventImageSize(usePageDimensions());
  const boundingBox = useMemo(() => readBoundingBox(event), [event]);
  const [isVideoAvailable, setIsVideoAvailable] = useState(false);
  const isSearchAllowed = useStores([PermissionsStore], () => maySearch(camera.serverKey));
  const source = recorderCameraOf(camera);
  return (
    <>
      <div className={styles.stage}>
        {source && (
          <AnalyticRuleEventImage
            source={source}
            time={event.time}
            boundingBox={boundingBox}
            {...size}
            onImageLoaded={() => setIsVideoAvailable(true)}
          />
        )}
      </div>
      <div className={styles.buttons} style={{ width: size.width }}>
        <TextButton onTap={() => showCameraAlone(camera)}>{KZ._('View in live')}</TextButton>
        {isSearchAllowed && (
          <TextButton disabled={!isVideoAvailable} onTap={() => searchAround([camera], event.time)}>
            {KZ._('Search')}
          </TextButton>
        )}
      </div>
    </>
  );
}
