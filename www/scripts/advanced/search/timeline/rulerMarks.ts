import type { Clock } from '@brinmoor/recordings';
import { timeValuesToTimeString } from '../../core/dates';
import { _, N_ } from '../../core/texts';
import { lengthOf, type Span, shareAt } from './span';

/** @property label the empty text where there is none */
export type RulerMark = { readonly share: number; readonly label: string };

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** How far two marks are apart, for spans up to so many milliseconds. */
const distances = [
  { upTo: 10 * MINUTE, distance: MINUTE },
  { upTo: 30 * MINUTE, distance: 5 * MINUTE },
  { upTo: 3 * HOUR, distance: 10 * MINUTE },
  { upTo: DAY, distance: HOUR },
] as const;

/** Beyond a day, each mark names its day. */
const distanceFor = (length: number) => distances.find(({ upTo }) => length <= upTo)?.distance ?? 12 * HOUR;

const dayNames = [N_('Sun'), N_('Mon'), N_('Tues'), N_('Wed'), N_('Thu'), N_('Fri'), N_('Sat')];

/** The marks of the ruler from its beginning on. */
export function listRulerMarks(span: Span, clock: Clock): RulerMark[] {
  const length = lengthOf(span);
  const distance = distanceFor(length);
  return Array.from({ length: Math.floor(length / distance) + 1 }, (_item, index) => {
    const time = new Date(span.start.getTime() + index * distance);
    const { date, time: clockTime } = clock.fieldsOf(time);
    const [hours = 0, minutes = 0] = clockTime.split(':').map(Number);
    const isAtEnd = time.getTime() === span.end.getTime();
    const day = _(dayNames[new Date(date).getUTCDay()] ?? '');
    const label =
      length > DAY
        ? timeValuesToTimeString(hours, minutes, day, Number(date.slice(-2)))
        : isAtEnd
          ? ''
          : timeValuesToTimeString(hours, minutes);
    return { share: shareAt(span, time), label };
  });
}

/** The width of a letter of the ruler, and the least space between two labels, in pixels. */
const LETTER = 6;
const GAP = 8;

/** Leaves out labels that would lie over the one before, or end beyond the room behind the ruler. */
export function thinOut(marks: readonly RulerMark[], width: number, room: number): RulerMark[] {
  let free = 0;
  return marks.map(({ share, label }) => {
    const left = share * width;
    const right = left + label.length * LETTER + GAP;
    if (left < free || right > width + room) return { share, label: '' };
    if (label) free = right;
    return { share, label };
  });
}
