import { FLAG_ALARM, FLAG_FREE_RUN, FLAG_MOTION } from '../www/scripts/api-v2/head/metadataFlags';
import { diceFor } from './pictures/dice';
import type { Span } from './pictures/motion';
import { cutTo, recordingsOf, toWholeSeconds, writtenIn } from './recordings';
import type { AudioDevice, Camera, Recorder } from './site/records';
import type { Stretch } from './steering';

/** The part of the motion in front of a camera with an analytic rule that sets the rule off. */
const ALARMING = 0.25;

/** Microphones record all the time, and never for a reason. */
export async function timelineOfSound(
  device: AudioDevice,
  recorder: Recorder,
  asked: Span,
): Promise<readonly Stretch[]> {
  if (device.stretches) return cutTo(writtenIn(asked, recorder), device.stretches);
  const recordings = await recordingsOf(device, recorder, asked);
  return recordings.map((span) => ({ ...span, flags: FLAG_FREE_RUN }));
}

/** A camera's recordings in order, parted where something begins or ceases to move in its pictures. */
export async function timelineOfVideo(
  camera: Camera,
  recorder: Recorder,
  asked: Span,
): Promise<readonly Stretch[]> {
  if (camera.stretches) return cutTo(writtenIn(asked, recorder), camera.stretches);
  const { motionBetween } = await import('./pictures/motion');
  const hasRule = recorder.analyticRules.some((rule) => rule.camera === camera.id);
  const isAlarm = (time: number) => hasRule && diceFor(camera.name, Math.floor(time / 60_000))(0) < ALARMING;

  return (await recordingsOf(camera, recorder, asked)).flatMap((recording) => {
    const stretches: Stretch[] = [];
    let reached = recording.start;
    const addUntil = (time: number, flags: number) => {
      if (time <= reached) return;
      stretches.push({ start: reached, end: time, flags });
      reached = time;
    };
    const motion = motionBetween(camera.scene, recording.start, recording.end);
    for (const { start, end } of cutTo(recording, motion.map(toWholeSeconds))) {
      addUntil(start, FLAG_FREE_RUN);
      addUntil(end, isAlarm(start) ? FLAG_MOTION | FLAG_ALARM : FLAG_MOTION);
    }
    addUntil(recording.end, FLAG_FREE_RUN);
    return stretches;
  });
}
