import { range, sortBy } from 'es-toolkit';
import { type Figure, medianOf } from '../Figure';
import { type Titled, titleOf } from './Case';
import type { ClientName } from './clients';

/** How many clients run side by side. */
const CLIENTS = Number(process.env.CLIENTS ?? 6);

/** `CASES="mobile login, browser recorder"` tries those whose titles have all words of one of these groups. */
const CASES = (process.env.CASES ?? '').split(',').map((words) => words.split(' '));
const isChosen = (tried: Titled) =>
  CASES.some((words) => words.every((word) => titleOf(tried).toLowerCase().includes(word.toLowerCase())));

/** How a case has ended: the milliseconds until the open page was right, and what stays wrong, by the name of its page. */
export type Outcome = { healedAfter: number; wrong: Readonly<Record<string, readonly string[]>> };

type Tried = Outcome & { client: ClientName };

/** Tries the chosen cases side by side, the two clients in turns, and prints how each has ended. */
export async function runCases<Case extends Titled>(
  cases: readonly Case[],
  attempt: (tried: Case) => Promise<Outcome>,
): Promise<readonly Tried[]> {
  const chosen = cases.filter(isChosen);
  const turnOf = (tried: Case) => chosen.filter(({ client }) => client === tried.client).indexOf(tried);
  console.log(`${chosen.length} cases`);
  const left = sortBy(chosen, [turnOf]).values();
  const outcomes: Tried[] = [];
  const work = async () => {
    for (const tried of left) {
      const outcome = await attempt(tried).catch(
        (error): Outcome => ({ healedAfter: Number.NaN, wrong: { '': [`${error}`] } }),
      );
      outcomes.push({ ...outcome, client: tried.client });
      report(titleOf(tried), outcome);
    }
  };
  await Promise.all(range(CLIENTS).map(work));
  return outcomes;
}

const isHealed = ({ wrong }: Outcome) => Object.keys(wrong).length === 0;

/** A few lines tell what is wrong with a page; whoever wants the others opens it. */
const MOST_LINES = 8;

function report(title: string, outcome: Outcome): void {
  const { healedAfter, wrong } = outcome;
  if (isHealed(outcome)) {
    console.log(`✓ ${title}: ${(healedAfter / 1000).toFixed(1)} s`);
    return;
  }
  const pages = Object.entries(wrong).map(([page, lines]) => {
    const more = lines.length > MOST_LINES ? [`and ${lines.length - MOST_LINES} more`] : [];
    return `    ${page}: ${[...lines.slice(0, MOST_LINES), ...more].join(' | ')}`;
  });
  console.log([`✗ ${title}`, ...pages].join('\n'));
}

/** @param name what is counted, given how many there are */
export function judge(
  client: ClientName,
  outcomes: readonly Tried[],
  name: (count: number) => string,
): Figure {
  const own = outcomes.filter((outcome) => outcome.client === client);
  const times = own.filter(isHealed).map(({ healedAfter }) => healedAfter / 1000);
  return {
    name: `${name(own.length)}: ${client}`,
    value: own.length - times.length,
    limit: 0,
    unit: '',
    ...(times.length > 0 && {
      beside: `the others ${medianOf(times).toFixed(1)} s in the middle, ${Math.max(...times).toFixed(1)} s at most`,
    }),
  };
}
