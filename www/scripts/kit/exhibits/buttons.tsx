/*
 * Shows the application's buttons at rest, disabled, with badges and with awkward texts. Only
 * `Counter` keeps any state; the other buttons have an action without effect, or none. Where
 * samples differ in one value, a short list is looped over, and the value supplies the key and the
 * name of the sample as well as the prop.
 */
import { useState } from 'react';
import { Badge } from '../../ovra.app.bundle/common/buttons/Badge';
import { Button } from '../../ovra.app.bundle/common/buttons/Button';
import { CardButtons } from '../../ovra.app.bundle/common/buttons/CardButtons';
import { FilledButton } from '../../ovra.app.bundle/common/buttons/FilledButton';
import { FloatingActionButton } from '../../ovra.app.bundle/common/buttons/FloatingActionButton';
import { IconButton } from '../../ovra.app.bundle/common/buttons/IconButton';
import iconButtonStyles from '../../ovra.app.bundle/common/buttons/IconButton.module.css';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { Icon } from '../../ovra.app.bundle/common/icons/Icon';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * Not the same as leaving the action out: the "Details" button of the card has none at all, which
 * is a case of its own.
 */
const ignore = () => {};

/**
 * Makes it visible how the button tells a tap from a hold. The counts are separate, so a hold that
 * was also taken for a tap would raise both numbers, from "0 taps, 0 holds" to "1 taps, 1 holds".
 */
function Counter() {
  const [taps, setTaps] = useState(0);
  const [holds, setHolds] = useState(0);
  return (
    <TextButton onTap={() => setTaps(taps + 1)} onTapHold={() => setHolds(holds + 1)}>
      {`${taps} taps, ${holds} holds`}
    </TextButton>
  );
}

/**
 * The box around the filled and the floating button has `contain: 'layout'`, which makes it the
 * frame even for fixed content; without it, a button fixed to the window would leave its sample.
 * `position: 'relative'` does the same for absolutely placed content, such as a badge in a corner.
 * Among the counts, `undefined` stands for a badge without a number: its key is "none" and its
 * name "Something waits", while 3 gives "3 wait". A count of 0 would get the name "Something
 * waits" too, since the name tests for truth.
 */
const Show = () => (
  <>
    <Samples title="Text button">
      <Sample name="At rest">
        <TextButton onTap={ignore}>View all</TextButton>
      </Sample>
      <Sample name="Takes taps and holds">
        <Counter />
      </Sample>
      <Sample name="Disabled">
        <TextButton disabled>View all</TextButton>
      </Sample>
      <Sample name="Without feedback">
        <TextButton disableAction onTap={ignore}>
          View all
        </TextButton>
      </Sample>
      <AwkwardSamples>{(text) => <TextButton onTap={ignore}>{text}</TextButton>}</AwkwardSamples>
    </Samples>
    <Samples title="The main action of a page">
      {[false, true].map((disabled) => (
        <Sample
          key={String(disabled)}
          name={disabled ? 'Filled and floating, disabled' : 'Filled and floating'}
        >
          <div style={{ height: 144, contain: 'layout' }}>
            <FilledButton disabled={disabled} onTap={ignore}>
              Next
            </FilledButton>
            <FloatingActionButton icon={Icons.add} label="Add" disabled={disabled} onTap={ignore} />
          </div>
        </Sample>
      ))}
    </Samples>
    <Samples title="Icon button">
      {(['page', 'bar'] as const).map((place) => (
        <Sample key={place} name={`On ${place}, at rest and disabled`} on={place}>
          <IconButton label="Search" onTap={ignore}>
            <Icon icon={Icons.search} />
          </IconButton>
          <IconButton label="Search" disabled>
            <Icon icon={Icons.search} />
          </IconButton>
        </Sample>
      ))}
      {[undefined, 3, 12, 128].map((count) => (
        <Sample key={count ?? 'none'} name={count ? `${count} wait` : 'Something waits'}>
          <div style={{ position: 'relative', width: 'fit-content' }}>
            <IconButton label="Alerts" displayBadge badgeCount={count} onTap={ignore}>
              <Icon icon={Icons.contextMenu} />
            </IconButton>
          </div>
        </Sample>
      ))}
      {(['dimmed', 'plain'] as const).map((look) => (
        <Sample key={look} name={`Disabled and ${look}, in an element of the same class`}>
          <div className={iconButtonStyles.iconButton}>
            <IconButton label="Zoom out" disabled className={iconButtonStyles[look]}>
              <Icon icon={Icons.zoomOut} />
            </IconButton>
          </div>
        </Sample>
      ))}
      <Sample name="Badge by itself">
        <div style={{ position: 'relative', height: 48 }}>
          <Badge count={7} />
        </div>
      </Sample>
    </Samples>
    <Samples title="Button">
      <Sample name="Holds anything">
        <Button onTap={ignore}>
          <Icon icon={Icons.videoAdd} /> Add a camera
        </Button>
      </Sample>
    </Samples>
    <Samples title="Buttons of a card">
      <Sample name="The first has no action yet">
        <CardButtons buttons={[{ text: 'Details' }, { text: 'Dismiss', action: ignore }]} />
      </Sample>
      <Sample name="More than one line">
        <CardButtons
          buttons={['Open the live view', 'Open the recorded video', 'Dismiss'].map((text) => ({
            text,
            action: ignore,
          }))}
        />
      </Sample>
    </Samples>
  </>
);

/**
 * `Kit.test.tsx` clicks each `button` element found here after the first drawing, so an action
 * given to one must run without logging an error.
 */
export default { title: 'Buttons', Show } satisfies Exhibit;
