/*
 * Lets the gesture components be tried by hand. Field writes the last recognised gesture into its
 * own box, Cards takes a card out of its list once it is swiped far enough, and Pane covers the
 * page until it is tapped or pressed. Each keeps its own state, so the samples do not affect one
 * another.
 */
import { useState } from 'react';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { SwipeHorizontal } from '../../ovra.app.bundle/common/card/SwipeHorizontal';
import { GlassPane } from '../../ovra.app.bundle/common/gestures/GlassPane';
import { HammerTapWrapper } from '../../ovra.app.bundle/common/gestures/HammerTapWrapper';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import styles from './gestures.module.css';

function Field() {
  const [seen, setSeen] = useState('Tap, hold or swipe here');
  return (
    <HammerTapWrapper
      onTap={({ center }) => setSeen(`Tapped at ${Math.round(center.x)}, ${Math.round(center.y)}`)}
      onTapHold={() => setSeen('Held')}
      onSwipeLeft={() => setSeen('Swiped to the left')}
      onSwipeRight={() => setSeen('Swiped to the right')}
    >
      <div className={styles.field}>{seen}</div>
    </HammerTapWrapper>
  );
}

/**
 * The text identifies a card, both as React key and in the filter that removes it, so two equal
 * texts would vanish together.
 */
const EVENTS = ['Loading Dock: motion', 'Main Gate: alarm', 'Server Room: video loss'];

/**
 * Removing a card builds a new array and leaves EVENTS whole, which is what lets the button
 * restore all three. The button shows as soon as one card is missing, and it is all that remains
 * when the last has gone.
 */
function Cards() {
  const [events, setEvents] = useState(EVENTS);
  return (
    <>
      {events.map((event) => (
        <SwipeHorizontal
          key={event}
          direction={['left', 'right']}
          onThreshold={() => setEvents(events.filter((other) => other !== event))}
        >
          <div className={styles.card}>{event}</div>
        </SwipeHorizontal>
      ))}
      {events.length < EVENTS.length && (
        <TextButton onTap={() => setEvents(EVENTS)}>Bring them back</TextButton>
      )}
    </>
  );
}

function Pane() {
  const [isShown, setIsShown] = useState(false);
  // Shared by tap and press, so that a long touch uncovers the page as well as a short one.
  const hide = () => setIsShown(false);
  return (
    <>
      <TextButton onTap={() => setIsShown(true)}>Cover the page</TextButton>
      <GlassPane display={isShown} smoked onTap={hide} onPress={hide} />
    </>
  );
}

const Show = () => (
  <Samples title="Under the finger">
    <Sample name="What is recognised">
      <Field />
    </Sample>
    <Sample name="Cards to throw off, either way">
      <Cards />
    </Sample>
    <Sample name="A card that only goes to the left">
      <SwipeHorizontal onThreshold={() => {}}>
        <div className={styles.card}>Comes back</div>
      </SwipeHorizontal>
    </Sample>
    <Sample name="Glass pane">
      <Pane />
    </Sample>
  </Samples>
);

export default { title: 'Gestures', Show } satisfies Exhibit;
