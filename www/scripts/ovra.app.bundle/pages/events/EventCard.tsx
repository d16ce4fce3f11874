import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import type { CardButton } from '../../common/buttons/CardButtons';
import { Card } from '../../common/card/Card';
import { SwipeHorizontal } from '../../common/card/SwipeHorizontal';
import { matchesText } from '../../common/list/listState';
import textStyles from '../../common/texts.module.css';
import { CameraThumbnail } from '../../common/thumbnail/CameraThumbnail';
import { ThumbnailSizes } from '../../common/thumbnail/ThumbnailSizes';
import { playSystemSound } from '../../libs/audio/SystemSound';
import { classNames } from '../../libs/classNames';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { sourceCameraForEvent } from '../../stores/aggregators/EventMonitorUtils';
import { findTargetCamera } from '../../stores/aggregators/eventLinks';
import { may } from '../../stores/aggregators/may';
import { getEventPart } from '../../stores/eventMonitoring/events';
import { toCamera } from '../../types/Camera';
import type { ReceivedEvent } from '../../types/Occurrence';
import { clearTheWay } from '../../utils/clearTheWay';
import { describeEvent } from './describeEvent';
import styles from './EventCard.module.css';
import { mayReplay, replayEvent } from './replayEvent';

const { None, View, Video, DigitalPreset, Audio, Sound, Log } = KZWEB2.EventMonitorLinkTargetTypes;

const REPLAYED_TARGETS: readonly number[] = [View, Video, DigitalPreset, Audio];

/** Characters of a message: more than anybody writes for an event. A browser takes seconds to lay out a million. */
const MAX_MESSAGE = 10_000;

/** An event that has been received. The title of one that nobody has looked into is bold. */
export function EventCard(received: ReceivedEvent) {
  const { event, acknowledged } = received;
  const { title, lines, message } = useStores(() => describeEvent(received));
  const camera = useStores(() => sourceCameraForEvent(event));
  const isReplayed = useStores(() => mayReplay(event));
  const isWatched = useStores(() => mayWatch(event));
  const clear = () => void EventMonitoringActions.deleteReceivedEvent(event);
  return (
    <SwipeHorizontal className={styles.track} onThreshold={clear}>
      <Card
        className={classNames(styles.card, acknowledged && styles.read)}
        title={title}
        buttons={[...listButtons(received, isReplayed, isWatched), { text: KZ._('Clear'), action: clear }]}
      >
        <div className={styles.content}>
          {camera && (
            <CameraThumbnail camera={camera} size={ThumbnailSizes.Size80} className={styles.thumbnail} />
          )}
          {!acknowledged && <span className={textStyles.spoken}>{KZ._('Unread')}</span>}
          {lines.map((line, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing but its place
            <p key={index} className={textStyles.threeLines}>
              {line}
            </p>
          ))}
          {message && (
            <p className={classNames(textStyles.aligned, styles.message)}>{message.slice(0, MAX_MESSAGE)}</p>
          )}
        </div>
      </Card>
    </SwipeHorizontal>
  );
}

EventCard.containsText = (received: ReceivedEvent, text: string): boolean => {
  const { title, lines, message } = describeEvent(received);
  return matchesText([title, ...lines, message], text);
};

function listButtons(received: ReceivedEvent, isReplayed: boolean, isWatched: boolean): CardButton[] {
  const { event, acknowledged } = received;
  const { type = None, value = '' } = event.eventLink?.target ?? {};
  const buttons: CardButton[] = [];
  if (isReplayed && REPLAYED_TARGETS.includes(type)) {
    buttons.push({ text: KZ._('Replay'), action: () => replayEvent(received) });
  }
  if (type === Sound) buttons.push({ text: KZ._('Play Sound'), action: () => playSystemSound(`${value}`) });
  else if (type === Log && !acknowledged) {
    buttons.push({ text: KZ._('Mark as read'), action: () => confirm(event) });
  } else if (type !== None && type !== Log && isWatched) {
    buttons.push({ text: KZ._('Live'), action: () => confirm(event) });
  }
  return buttons;
}

/** Whether the live page could show the camera of an event. It tells of anything else that it can't show. */
function mayWatch(event: KZWEB2.EventMonitorLinkEvent): boolean {
  const camera = findTargetCamera(event);
  return !camera || may('watch', toCamera(camera));
}

/** Shows an event on the live page, where it counts as read once it has been seen. One that shows nothing does so at once. */
function confirm(event: KZWEB2.EventMonitorLinkEvent): void {
  if (!getEventPart(event)) EventMonitoringActions.acknowledgeReceivedEvent(event);
  clearTheWay(PanelGroupTypes.live); // they have finished with what they were looking at
  EventMonitoringActions.setActiveProfileEvent(event);
  ApplicationActions.changePage(PageTypes.live);
}
