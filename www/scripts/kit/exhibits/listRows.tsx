/*
 * Shows list rows with one to four lines, in their different states, with buttons of their own,
 * and the row icons in theirs. Row wraps ListItem and writes the number of taps into the first
 * line, so that a tap reported twice, or one on an inner button that also reaches the row, can be
 * seen at once.
 */
import { useState } from 'react';
import { IconButton } from '../../ovra.app.bundle/common/buttons/IconButton';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { Icon } from '../../ovra.app.bundle/common/icons/Icon';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { ListIcon, ListIconPrimary } from '../../ovra.app.bundle/common/list/ListIcon';
import { ListItem, type ListItemProps } from '../../ovra.app.bundle/common/list/ListItem';
import { ParentListItem } from '../../ovra.app.bundle/common/list/ParentListItem';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

const LINES = ['Loading Dock', 'Northgate', 'Recorder 1', 'Last seen a minute ago'];
/**
 * One element shared by all rows; it has no state, so it can be drawn in many places.
 */
const icon = <ListIconPrimary icon={Icons.video} />;

/** Counts its taps: one of a finger, or of the mouse, is one. */
function Row({ lines = LINES.slice(0, 3), ...others }: Partial<ListItemProps>) {
  const [taps, setTaps] = useState(0);
  // Until the first tap the lines are left alone; after two the first reads "2: Loading Dock". It
  // is put into a string, so the first line has to be text, while later ones may be elements, such
  // as the More Info button.
  const counted = taps ? [`${taps}: ${lines[0]}`, ...lines.slice(1)] : lines;
  // The spread comes last, so a sample can replace the left icon, and an onTap given to Row would
  // take the place of the counting.
  return <ListItem left={icon} lines={counted} onTap={() => setTaps(taps + 1)} {...others} />;
}

/**
 * Its own action does nothing, so if the count goes up after a tap here, the tap has reached the
 * row.
 */
const info = (
  <IconButton label="Info" onTap={() => {}}>
    <Icon icon={Icons.info} />
  </IconButton>
);

/**
 * The icon samples take their names from the states that are set: { on: true, alerted: true }
 * becomes "on and alerted". The object without states yields no name and falls back to "At rest".
 */
const Show = () => (
  <>
    <Samples title="Row">
      {LINES.map((line, index) => (
        <Sample key={line} name={`Lines: ${index + 1}`}>
          <Row lines={LINES.slice(0, index + 1)} />
        </Sample>
      ))}
      <Sample name="Selected">
        <Row selected />
      </Sample>
      <Sample name="Disabled">
        <Row disabled />
      </Sample>
      <Sample name="Dimmed: reports taps">
        <Row dimmed />
      </Sample>
      <Sample name="Without a tap">
        <ListItem left={icon} lines={LINES.slice(0, 2)} />
      </Sample>
      <Sample name="With buttons of their own, at the right and in a line">
        <Row
          lines={['Recorder 2', 'video.northgate.example', <TextButton key="more">More Info</TextButton>]}
          right={info}
        />
      </Sample>
      <Sample name="With a button at the left">
        <Row left={info} />
      </Sample>
      <Sample name="Without a name">
        <Row lines={['', 'Northgate', 'Recorder 1']} />
      </Sample>
      <Sample name="Opens and closes what lies below it">
        <ParentListItem id="zones" listId="kit-row" lines={['Zones']} />
      </Sample>
    </Samples>
    <Samples title="Icon">
      {[{}, { on: true }, { on: true, alerted: true }, { alerted: true, alarmed: true }].map((states) => (
        <Sample key={Object.keys(states).join()} name={Object.keys(states).join(' and ') || 'At rest'}>
          <ListIcon icon={Icons.door} {...states} />
          <ListIconPrimary icon={Icons.door} {...states} />
        </Sample>
      ))}
    </Samples>
    <Samples title="Awkward texts">
      <AwkwardSamples>{(text) => <Row lines={[text, text, text]} right={info} selected />}</AwkwardSamples>
    </Samples>
  </>
);

export default { title: 'List rows', Show } satisfies Exhibit;
