/*
 * Checks how the lead of a recorder's clock is learnt from live pictures and when a later picture
 * may replace what is known. The table starts from a lead of minus five minutes, lets one more
 * thing happen and reads the lead again. Date and the performance clock are both faked, so nothing
 * moves unless a test advances it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { seeLive } from '../../../../test/browser/seeLive';
import ServiceActions from '../actions/ServiceActions';
import ClockStore from './ClockStore';

const MINUTE = 60_000;
const NOW = Date.parse('2026-03-02T12:00:00Z');

type Recorder = ReturnType<typeof listRecorder>;

beforeEach(() => {
  forgetRun();
  vi.useFakeTimers({ toFake: ['Date', 'performance'], now: NOW });
  onTestFinished(() => void vi.useRealTimers());
});

test.each<{ what: string; happen: (recorder: Recorder) => void; lead: number }>([
  {
    what: 'a picture that comes late',
    happen: (recorder) => seeLive(recorder.camera(1), -7 * MINUTE),
    lead: -5,
  },
  {
    what: 'one that only says when it has come',
    happen: (recorder) => seeLive(recorder.camera(1), 0, false),
    lead: -5,
  },
  {
    what: 'a clock that was set back, within a minute or so',
    // A full minute has passed, so the known lead is no longer the measure: 60,000 is not below
    // the memory of 60,000, and the smaller lead of minus nine is taken.
    happen: (recorder) => {
      vi.advanceTimersByTime(MINUTE);
      seeLive(recorder.camera(1), -9 * MINUTE);
    },
    lead: -9,
  },
  {
    what: 'one that was set ahead, at once',
    happen: (recorder) => seeLive(recorder.camera(1), 2 * MINUTE),
    lead: 2,
  },
])(
  'a recorder whose clock is five minutes behind is known by $lead minutes after $what',
  ({ happen, lead }) => {
    const recorder = listRecorder(addService('http://one.test/'));
    seeLive(recorder.camera(1), -5 * MINUTE);
    happen(recorder);
    expect(ClockStore.getLead(recorder.camera(1).serverKey)).toBe(lead * MINUTE);
  },
);

test('no recorder goes by the clock of the one that had its number before', () => {
  const { server, camera } = listRecorder(addService('http://one.test/'));
  seeLive(camera(1), -5 * MINUTE);
  // The key is read again afterwards, since the recorder may go by another number by then.
  ServiceActions.renumberServers(server.service, new Map([[server.id, '7']]));
  expect(ClockStore.getLead(camera(1).serverKey)).toBe(undefined);
});
