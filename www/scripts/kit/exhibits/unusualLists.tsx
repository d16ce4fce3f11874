/*
 * Puts lists into situations that ordinary samples miss: rows with effects, repeated keys,
 * changing heights, rows that vanish under a finger and pages that are hidden. In each sample a
 * small component owns the state and builds the entries, and the list calls each entry's content
 * to draw it. What a row needs beyond its key travels as extra fields of its entry. The ids differ
 * from list to list, since list state can be looked up by id.
 */
import { range } from 'es-toolkit';
import { type ReactNode, useEffect, useState } from 'react';
import { IconButton } from '../../ovra.app.bundle/common/buttons/IconButton';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { SwipeHorizontal } from '../../ovra.app.bundle/common/card/SwipeHorizontal';
import { Dialog } from '../../ovra.app.bundle/common/components/Dialog';
import { Scrollbars } from '../../ovra.app.bundle/common/components/Scrollbars';
import { Icon } from '../../ovra.app.bundle/common/icons/Icon';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { List } from '../../ovra.app.bundle/common/list/List';
import type { ListEntry } from '../../ovra.app.bundle/common/list/ListEntry';
import { ListIconPrimary } from '../../ovra.app.bundle/common/list/ListIcon';
import { ListItem } from '../../ovra.app.bundle/common/list/ListItem';
import { ScrollViewList } from '../../ovra.app.bundle/common/list/ScrollViewList';
import { Camera } from '../../ovra.app.bundle/types/Camera';
import type { Exhibit } from '../Exhibit';
import { nameOf, Phone, toRow } from '../listSamples';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import styles from './unusualLists.module.css';

/**
 * Built once for the module, so the samples that share these rows pass the same array at every
 * drawing, and a change of height or visibility does not also look like a change of items.
 */
const ROWS = range(500).map((index) => toRow({ name: nameOf(index) }));

/** As rows do that ask for the state of what they show. */
function SubscribingList() {
  const [subscribed, setSubscribed] = useState(0);
  // Many rows can mount in one go, so the sum must build on the value before it. With the number
  // from the last drawing, ten rows mounting together would add one instead of ten.
  const change = (by: number) => setSubscribed((before) => before + by);
  const rows = range(500).map((index) => ({ key: nameOf(index), content: drawSubscriber, change }));
  return (
    <>
      <p>{subscribed} rows subscribe</p>
      <Phone>
        <List id="kit-subscribers" items={rows} />
      </Phone>
    </>
  );
}

function Subscriber({ name, change }: { name: string; change: (by: number) => void }) {
  // Mounting adds one and unmounting takes it away, so the sum is the number of mounted rows. If
  // change is replaced by a new function, cleanup and effect both run: twelve rows go from 12 to 0
  // and back to 12 in one batch. The sum stays the same, which keeps this from going round for
  // ever.
  useEffect(() => {
    change(1);
    return () => change(-1);
  }, [change]);
  return <ListItem lines={[name]} />;
}
/**
 * The effect lives in a component rather than in this function, which gives every row its own
 * subscription and cleanup.
 */
const drawSubscriber = ({ key, change }: ListEntry<{ change: (by: number) => void }>) => (
  <Subscriber name={key} change={change} />
);

/** Another height of what lies above leaves the list where it is, unless its beginning is seen. */
function ListBelowVideo() {
  const [height, setHeight] = useState(120);
  return (
    <>
      <TextButton onTap={() => setHeight(height === 120 ? 240 : 120)}>Turn the video</TextButton>
      <Phone>
        <div className={styles.video} style={{ height }}>
          Video
        </div>
        <List id="kit-below-video" items={ROWS} />
      </Phone>
    </>
  );
}

/** Some have the same key. */
function FloatingList() {
  // Each press triples the count until the remainder brings it back: 1, 3, 9, 27, then 81 % 80 =
  // 1. The list thus grows past the 300 pixels and shrinks again.
  const [count, setCount] = useState(1);
  // The key follows the spread and so replaces the one from toRow, while the names stay different.
  // With nine rows, item-0, item-1 and item-2 occur three times each; with one or three rows no
  // key repeats.
  const rows = range(count).map((index) => ({ ...toRow({ name: nameOf(index) }), key: `item-${index % 3}` }));
  return (
    <>
      <TextButton onTap={() => setCount((count * 3) % 80)}>More</TextButton>
      <Scrollbars autoHeight autoHeightMin={69} autoHeightMax={300} className={styles.floating}>
        <List id="kit-floating" items={rows} />
      </Scrollbars>
    </>
  );
}

type CardEntry = ListEntry<{ text: string; remove: () => void }>;

/**
 * A swipe past the threshold and the button call the same function, so both ways of clearing a
 * card have the same result.
 */
const drawCard = ({ text, remove }: CardEntry) => (
  <SwipeHorizontal onThreshold={remove}>
    <div className={styles.card}>
      {text}
      <TextButton onTap={remove}>Clear</TextButton>
    </div>
  </SwipeHorizontal>
);

function Cards() {
  const [events, setEvents] = useState(() => range(30));
  // The -1 covers the empty list, where the next event is then 0. With the first 30 events the
  // next is 30. Once the highest has been removed its number is given out again, and its key with
  // it.
  const newest = Math.max(-1, ...events) + 1;
  // The text has one to five sentences, so the cards differ in height: event 7 repeats its
  // sentence 7 % 5 + 1 = 3 times.
  const cards = events.map((event) => ({
    key: `event-${event}`,
    text: `Event ${event}. ${'Somebody is at the gate. '.repeat((event % 5) + 1)}`,
    // Filters what is there at that moment rather than what was drawn, so two cards removed in
    // quick succession both stay away.
    remove: () => setEvents((before) => before.filter((other) => other !== event)),
    content: drawCard,
  }));
  return (
    <>
      <TextButton onTap={() => setEvents([newest, ...events])}>New event</TextButton>
      <Phone>
        <List id="kit-cards" className={styles.cards} items={cards} />
      </Phone>
    </>
  );
}

/** Its record is made anew by the press that it reports. */
function PressedRow() {
  const [isTalking, setTalking] = useState(false);
  // Pressing shrinks the list from three rows to this one, and releasing brings the others back.
  // The key must stay the same throughout: if the pressed element were replaced, the release could
  // miss its handler and the row would go on talking.
  const talk = { key: 'talk', isTalking, setTalking, content: drawTalk };
  return <List id="kit-pressed" items={isTalking ? [talk] : [talk, ...ROWS.slice(0, 2)]} />;
}
/**
 * The browser sends a cancel instead of a release when it takes over a touch, for example to
 * scroll. Without that handler the row would stay switched on.
 */
const drawTalk = ({
  isTalking,
  setTalking,
}: ListEntry<{ isTalking: boolean; setTalking: (is: boolean) => void }>) => (
  <div
    onPointerDown={() => setTalking(true)}
    onPointerUp={() => setTalking(false)}
    onPointerCancel={() => setTalking(false)}
  >
    <ListItem
      left={<ListIconPrimary icon={Icons.mic} on={isTalking} />}
      lines={[isTalking ? 'Talking' : 'Press to talk']}
      onTap={() => {}}
    />
  </div>
);

function RowWithDialog({ name }: { name: string }) {
  const [isOpen, setOpen] = useState(false);
  const info = (
    <IconButton label="Info" onTap={() => setOpen(true)}>
      <Icon icon={Icons.info} />
    </IconButton>
  );
  // The dialog is a sibling of the row, not its child. React passes events up the component tree
  // even out of a portal, so a dialog inside the item would hand its taps to the item.
  return (
    <>
      <ListItem lines={[name]} right={info} onTap={() => {}} />
      <Dialog isOpen={isOpen} title={name} onRequestClose={() => setOpen(false)}>
        A tap in here is none on the row.
      </Dialog>
    </>
  );
}

const drawWithDialog = ({ key }: ListEntry) => <RowWithDialog name={key} />;

/**
 * Hides by style and keeps the children mounted. The list therefore keeps its state, but its
 * elements have no size while hidden, and it must find its place again when shown.
 */
function Hidden({ children }: { children: ReactNode }) {
  const [isHidden, setHidden] = useState(false);
  return (
    <>
      <TextButton onTap={() => setHidden(!isHidden)}>{isHidden ? 'Show' : 'Hide'}</TextButton>
      <div style={{ display: isHidden ? 'none' : undefined }}>{children}</div>
    </>
  );
}

/** Scrolls by itself, and says what is to be loaded. */
function ScrollView() {
  const [loaded, setLoaded] = useState<readonly number[]>([]);
  // Counts from zero, so 50 is the panel called 51. It is cleared when scrolling is complete; if
  // it stayed at 50, another press would set the same value and nothing would happen.
  const [wanted, setWanted] = useState<number>();
  const panels = range(100).map((index) => ({
    key: nameOf(index),
    source: [{ camera: new Camera() }],
    content: ({ key }: ListEntry) => <div className={`${styles.video} ${styles.panel}`}>{key}</div>,
  }));
  // The reported rows are indexes, written from one: 3, 4, 5 reads as "4 to 6". Before the first
  // report the list is empty and the text says "1 to 1".
  return (
    <>
      <TextButton onTap={() => setWanted(50)}>Go to 51</TextButton>
      <p>
        Loaded: {(loaded[0] ?? 0) + 1} to {(loaded.at(-1) ?? 0) + 1}
      </p>
      <Phone>
        <ScrollViewList
          id="kit-scroll-view"
          items={panels}
          scrollIndex={wanted}
          scrollComplete={() => setWanted(undefined)}
          onVisibleRowsChanged={setLoaded}
        />
      </Phone>
    </>
  );
}

const Show = () => (
  <Samples title="Lists">
    <Sample name="Rows that subscribe while they are drawn">
      <SubscribingList />
    </Sample>
    <Sample name="Below a video whose height changes">
      <ListBelowVideo />
    </Sample>
    <Sample name="Floating, 69 to 300 pixels high, with repeated keys">
      <FloatingList />
    </Sample>
    <Sample name="Cards that come and are swiped away">
      <Cards />
    </Sample>
    <Sample name="A row that reports press and release">
      <PressedRow />
    </Sample>
    <Sample name="Rows that own a dialog">
      <Phone>
        <List
          id="kit-dialogs"
          items={range(100).map((index) => ({ key: nameOf(index), content: drawWithDialog }))}
        />
      </Phone>
    </Sample>
    <Sample name="On a page that is hidden at times">
      <Hidden>
        <Phone>
          <List id="kit-hidden" items={ROWS} />
        </Phone>
      </Hidden>
    </Sample>
    <Sample name="Live panels">
      <ScrollView />
    </Sample>
  </Samples>
);

export default { title: 'Unusual lists', Show } satisfies Exhibit;
