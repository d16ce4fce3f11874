/*
 * Draws one event as a row with its picture, its camera and type, and its times. The same helpers
 * word the row and the text that getText returns for filtering, so what the user reads is what a
 * typed text is matched against. A change to the wording belongs in those helpers, or the two
 * would drift apart.
 */
import type { Clock } from '@brinmoor/recordings';
import { ListItem } from '../../common/list/ListItem';
import textStyles from '../../common/texts.module.css';
import { durationAbbreviatedText } from '../../libs/numberTexts';
import type { ListedType, ListSearchEntry } from '../../libs/search/ListSearchEntry';
import { MetadataTypes } from '../../libs/search/Metadata';
import { dateTimeText, formatString } from '../../libs/UiUtils';
import { SourceIndicator } from '../../lists/cameras/SourceIndicators';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { isCloudCopy } from '../../types/SearchItem';
import styles from './ListSearchMetadataListItem.module.css';
import { ListSearchThumbnail } from './ListSearchThumbnail';

export type ListSearchMetadataListItemProps = {
  event: ListSearchEntry;
  /** By which times are shown. */
  clock: Clock;
  /**
   * Gets the event itself, so that one function can serve all rows.
   */
  onTap: (event: ListSearchEntry) => void;
};

/**
 * The record demands a name for each listed type, so a new type does not compile without one. The
 * names are translated in describeType, when a row is worded, and not here.
 */
const TYPE_NAMES: Readonly<Record<ListedType, string>> = {
  [MetadataTypes.alarm]: KZ.N_('Alarm'),
  [MetadataTypes.motion]: KZ.N_('Motion'),
};

/**
 * What the wording needs. Without onTap, a text can be made for an event that is not drawn.
 */
type Described = Pick<ListSearchMetadataListItemProps, 'event' | 'clock'>;

const describeType = ({ event }: Pick<Described, 'event'>): string =>
  `(${KZ._(TYPE_NAMES[event.activeFlag])})`;

/**
 * The clock shifts start and end but not the duration, which is the plain difference in seconds.
 * An event from 60 to 65.5 seconds after noon UTC, under a clock of 5.5 hours, reads 05:31:00 PM
 * to 05:31:05 PM and 5.5s: the end drops the half second, the duration keeps it.
 */
const describeTimes = ({ event: { start, end }, clock }: Described): readonly string[] => [
  formatString(KZ._('Start: {0}'), [dateTimeText(start, true, clock)]),
  formatString(KZ._('End: {0}'), [dateTimeText(end, true, clock)]),
  formatString(KZ._('Duration: {0}'), [durationAbbreviatedText((end.getTime() - start.getTime()) / 1000)]),
];

/** One event. A tap plays it. */
export const ListSearchMetadataListItem = ({ event, clock, onTap }: ListSearchMetadataListItemProps) => (
  <ListItem
    left={<ListSearchThumbnail item={event} />}
    lines={[
      // However long the name is, the type stays.
      <span key="name" className={styles.name}>
        <span className={textStyles.oneLine}>{event.instance.name}</span>
        <span className={styles.type}>{describeType({ event })}</span>
        {/* The recorder has the same event, as a rule, and both would look alike. */}
        {isCloudCopy(event.instance) && <SourceIndicator type={CameraSourceTypes.cloudArchive} />}
      </span>,
      ...describeTimes({ event, clock }),
    ]}
    onTap={() => onTap(event)}
  />
);

/** All that a row says. */
ListSearchMetadataListItem.getText = (described: Described): string =>
  [described.event.instance.name, describeType(described), ...describeTimes(described)].join(' ');
