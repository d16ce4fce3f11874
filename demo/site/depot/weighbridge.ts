import type { SerialText } from '../connectedDevices';

/** Milliseconds between two lorries. */
const INTERVAL = 15_000;

const lorries = ['HB 204', 'KT 71', 'MV 3310', 'HB 98'];

/** A weighbridge that prints a ticket for each lorry, the same for everyone who asks about that time. */
export function printTickets(from: number, to: number): SerialText[] {
  const tickets: SerialText[] = [];
  for (let time = Math.ceil(from / INTERVAL) * INTERVAL; time < to; time += INTERVAL) {
    const number = time / INTERVAL;
    const weight = 18 + (number % 23) * 0.9;
    const lines = [
      'BEGIN',
      `TICKET ${number % 10_000}`,
      `LORRY ${lorries[number % lorries.length]}`,
      `GROSS ${weight.toFixed(1)} T`,
      `DRIVER CARD ${4000 + (number % 97)}`,
      'END',
    ];
    tickets.push({ time, lines });
  }
  return tickets;
}
