import * as KZWEB2 from '../../../api-v2';
import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import type { ListEntry } from '../../common/list/ListEntry';
import type { RuleEventMetadataKey } from '../../libs/AnalyticRuleTypes';
import { dateTimeText } from '../../libs/UiUtils';
import { placeOf } from '../../stores/aggregators/placeOf';
import { EventRow, type EventRowProps } from './EventRow';

type Row = ListEntry<EventRowProps>;

/** What a rule has watched or listened to. */
export type EventSource = KZWEB2.Camera | KZWEB2.AudioDevice;

/** How the page calls what an event tells. It draws the outline on the picture. */
const namedMetadataDisplayText: Readonly<Record<Exclude<RuleEventMetadataKey, 'BoundingBox'>, string>> = {
  AlertScenario: KZ.N_('Alert Scenario'),
  AlertType: KZ.N_('Alert Type'),
  AlertZone: KZ.N_('Alert Zone'),
  ObjectId: KZ.N_('Object ID'),
  ObjectType: KZ.N_('Object Type'),
  PersonKey: KZ.N_('Person'),
};

const isNamed = (key: string): key is keyof typeof namedMetadataDisplayText =>
  Object.hasOwn(namedMetadataDisplayText, key);

/**
 * What the page says of an event: where and when it was, and what the rule has found out. What has no value, or is of a
 * kind that the application doesn't know, is left out.
 */
export function listEventRows(
  { time, metadata }: AnalyticRuleEvent,
  source: EventSource | undefined,
  cases: readonly KZWEB2.Case[],
): readonly Row[] {
  const found = metadata.flatMap(({ key, value }, index): Row[] => {
    if (!value || !isNamed(key)) return [];
    const person = key === 'PersonKey' ? cases.find(({ guid }) => guid === value) : undefined;
    return [
      {
        key: `metadata-item-${key}-${index}`, // the same kind may come several times
        content,
        icon: person ? 'analyticFaceRecognition' : 'analyticDefault',
        lines: [KZ._(namedMetadataDisplayText[key]), person?.name || `${value}`],
      },
    ];
  });
  return [
    describeSource(source),
    {
      key: 'meta-data-item-time',
      content,
      icon: 'clock',
      lines: [KZ._('Event Time'), dateTimeText(time)],
    },
    ...found,
  ];
}

const content: Row['content'] = ({ icon, lines, isError }) => (
  <EventRow icon={icon} lines={lines} isError={isError} />
);

const describeSource = (source: EventSource | undefined): Row =>
  source
    ? {
        key: 'meta-data-item-source',
        content,
        icon: source instanceof KZWEB2.AudioDevice ? 'speakerOn' : 'video',
        lines: [source.name, ...placeOf(source)],
      }
    : {
        key: 'meta-data-item-not-found',
        content,
        icon: 'error',
        lines: [KZ._('Source not found!')],
        isError: true,
      };
