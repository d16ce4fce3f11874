/*
 * Shows the parts of the footer: the progress bar of a tour, the choice of a microphone and the
 * buttons of event monitoring. Tour and Microphone hold the state that their components are given
 * as props; the event buttons get fixed lists.
 */
import { useEffect, useState } from 'react';
import * as KZWEB2 from '../../api-v2';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { AudioSelection } from '../../ovra.app.bundle/footer/AudioSelection';
import { EventMonitorBarEventsButton } from '../../ovra.app.bundle/footer/EventMonitorBarEventsButton';
import { EventMonitorBarIconButton } from '../../ovra.app.bundle/footer/EventMonitorBarIconButton';
import { ProgressBar } from '../../ovra.app.bundle/footer/ProgressBar';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createAudioDevice } from '../sampleSite';

const VIEWS = ['Night Round', 'Loading Docks', 'Perimeter'];
/** Seconds. */
const DWELL = 8;

/** A tour that goes round by itself. */
function Tour() {
  // View and progress share one state object, so a change of view and the return to 0 arrive in
  // the same update.
  const [{ view, progress }, setTour] = useState({ view: 0, progress: 0 });
  const [isPlaying, setPlaying] = useState(true);
  // Adding the length before the remainder keeps the index from going negative: back from view 0
  // gives (0 - 1 + 3) % 3 = 2, the last view.
  const go = (by: number) => setTour({ view: (view + by + VIEWS.length) % VIEWS.length, progress: 0 });
  useEffect(() => {
    if (!isPlaying) return;
    // Works on the state passed in, because the timer outlives many renders and would otherwise
    // see old values. Progress climbs to 8, and the tick after that moves on; from view 2 it goes
    // to (2 + 1) % 3 = 0.
    const count = () =>
      setTour((tour) =>
        tour.progress < DWELL
          ? { ...tour, progress: tour.progress + 1 }
          : { view: (tour.view + 1) % VIEWS.length, progress: 0 },
      );
    const timer = setInterval(count, 1000);
    // Stops the timer on a pause and on unmounting. Without this, each resumption would add
    // another timer and the bar would run faster.
    return () => clearInterval(timer);
  }, [isPlaying]);

  return (
    <ProgressBar
      isExpanded={!isPlaying}
      max={DWELL}
      playState={isPlaying}
      progress={progress}
      text={VIEWS[view]}
      onNextTap={() => go(1)}
      onPreviousTap={() => go(-1)}
      onTap={() => {
        // A step of 0 keeps the view but rewinds it, so both pausing and resuming start from
        // progress 0.
        go(0);
        setPlaying(!isPlaying);
      }}
    />
  );
}

/**
 * Makes one event for each flag, so [false, false, true, false, true] gives five events, three of
 * them still to be looked into.
 */
const createEvents = (acknowledged: readonly boolean[]) =>
  acknowledged.map((isDone) => ({
    event: new KZWEB2.EventMonitorLinkEvent(),
    time: new Date(),
    acknowledged: isDone,
  }));

function Microphone({ name }: { name: string }) {
  // The function form creates the device on mounting and keeps it while the selection changes. A
  // later change of name would not reach it.
  const [audioDevice] = useState(() => createAudioDevice(name, {}));
  const [isSelected, setSelected] = useState(false);
  return (
    <AudioSelection audioDevice={audioDevice} selected={isSelected} onTap={() => setSelected(!isSelected)} />
  );
}

const Show = () => (
  <>
    <Samples title="Progress of a tour">
      <Sample name="Running" wide>
        <Tour />
      </Sample>
      <AwkwardSamples wide>{(text) => <ProgressBar max={30} text={text} />}</AwkwardSamples>
    </Samples>
    <Samples title="Sound to be searched">
      <Sample name="Microphone" wide>
        <Microphone name="Yard Microphone" />
      </Sample>
      <AwkwardSamples wide>{(text) => <Microphone name={text} />}</AwkwardSamples>
    </Samples>
    <Samples title="Buttons of event monitoring">
      <Sample name="Events to look into">
        <EventMonitorBarEventsButton show receivedEvents={createEvents([false, false, true, false, true])} />
      </Sample>
      <Sample name="All looked into">
        <EventMonitorBarEventsButton show receivedEvents={createEvents([true])} />
      </Sample>
      <Sample name="None received">
        <EventMonitorBarEventsButton show />
      </Sample>
      <Sample name="Round ones">
        <EventMonitorBarIconButton icon={Icons.pause} label="Pause" />
        <EventMonitorBarIconButton icon={Icons.arrowLeft} label="Restore" disabled />
      </Sample>
    </Samples>
  </>
);

export default { title: 'Footer', Show } satisfies Exhibit;
