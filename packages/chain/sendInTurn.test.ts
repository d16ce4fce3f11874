/*
 * Drives sendInTurn against a made-up host and checks what is sent, in which order, and who is
 * heard again after a silence. `Host.ask` builds an errand whose `send` is `#answer`, which logs
 * it in `sent` and keeps it in `connected` until it is answered or aborted. Tests mark recorders
 * or single questions as hanging or slow, move the fake clock with `pass`, and then compare these
 * lists. Nothing gets an answer from the host unless the clock moves, so whoever awaits one has to
 * let time pass beside it.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import {
  type Errand,
  followReturns,
  giveUpAll,
  isSilent,
  type Rank,
  sendInTurn,
  tryAnew,
} from './sendInTurn';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const sleep = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

let hosts = 0;

/** Milliseconds until a host answers. */
const DELAY = 50;

/** A host whose recorders answer, but for those that hang. */
class Host {
  /**
   * The number gives each host a line of its own. sendInTurn keeps its lines by host for as long
   * as the module lives, so silences and waiting questions of one test would otherwise reach the
   * next.
   */
  readonly address = `http://host${++hosts}.test/`;
  readonly hanging = new Set<string>();
  /** They answer after five seconds. */
  readonly slow = new Set<string>();
  /** Whoever is connected now, and whoever was, in this order. */
  readonly connected: string[] = [];
  /**
   * Each sending, repeats included: a question that was cut off and sent again stands here twice.
   */
  readonly sent: string[] = [];

  /**
   * The first word names the recorder, and the whole makes the path: "depot gate" becomes
   * "depot/gate?s=depot". So two lists of one recorder are different things to sendInTurn. What
   * `errand` contains replaces the defaults, even the address and `send`.
   */
  ask(what: string, errand: Partial<Errand<string>> = {}): Promise<string | undefined> {
    const [recorder = ''] = what.split(' ');
    return sendInTurn({
      address: `${this.address}${what.replaceAll(' ', '/')}?s=${recorder}`,
      rank: 'detail',
      send: (signal) => this.#answer(what, recorder, signal),
      read: (response) => response.text(),
      ...errand,
    });
  }

  /** Asks for two pictures a second, and counts the answers. */
  async watch(what: string, signal: AbortSignal): Promise<number> {
    // The signal is looked at only here and doesn't cut the question under way. After an abort, up
    // to half a second more has to pass, or longer for a late answer, before the count is
    // returned.
    for (let count = 0; ; count++) {
      if (signal.aborted) return count;
      await Promise.all([this.ask(what, { rank: 'picture' }), sleep(500)]);
    }
  }

  /** The same, but no picture is awaited for more than ten seconds. */
  async show(what: string, signal: AbortSignal): Promise<void> {
    while (!signal.aborted) {
      const owner = new AbortController();
      const onTurn = () => void setTimeout(() => owner.abort(), 10_000);
      await this.ask(what, { rank: 'picture', signal: owner.signal, onTurn }).catch(() => {});
      await sleep(500);
    }
  }

  #answer(what: string, recorder: string, signal: AbortSignal): Promise<Response> {
    this.sent.push(what);
    this.connected.push(what);
    return new Promise((resolve, reject) => {
      // Takes out one entry only, since several panels may be connected for the same picture.
      const end = () => this.connected.splice(this.connected.indexOf(what), 1);
      const timer = setTimeout(
        () => {
          // Looked up when the answer is due, not when the question is sent. What is under way
          // when its recorder begins to hang is lost too, and clearing `hanging` later doesn't
          // bring it back: it stays connected until it is aborted, and has to be sent again to be
          // answered.
          if (this.hanging.has(recorder) || this.hanging.has(what)) return;
          end();
          resolve(new Response(what));
        },
        this.slow.has(recorder) || this.slow.has(what) ? 5000 : DELAY,
      );
      // Behaves as `fetch` does: the connection is gone at once, and the promise rejects with the
      // reason of the signal.
      signal.addEventListener('abort', () => {
        clearTimeout(timer);
        end();
        reject(signal.reason);
      });
    });
  }
}

/**
 * The asynchronous variant lets promises settle between timers. Turns are handed on through
 * promises, so with the plain one the next question would not be sent in time.
 */
const pass = (time: number) => vi.advanceTimersByTimeAsync(time);

test('pictures and questions take turns, the most urgent question first, and a command never waits', async () => {
  const host = new Host();
  for (const list of ['a', 'b', 'c', 'd']) void host.ask(`depot ${list}`);
  void host.ask('depot users', { rank: 'renewal' });
  void host.ask('depot maps');
  void host.ask('depot doors', { rank: 'urgent' });
  void host.ask('depot gate', { rank: 'picture' });
  void host.ask('depot yard', { rank: 'picture' });
  // Asked last but sent first, as it takes no turn. The four lists before it fill all four turns,
  // and whatever else was asked has to wait for their answers.
  void host.ask('depot open', { rank: 'atOnce' });
  await pass(0);
  expect(host.sent).toEqual(['depot open', 'depot a', 'depot b', 'depot c', 'depot d']);
  await pass(200);
  // The picture and the question in front alternate. Among the questions, rank goes before age:
  // the renewal was asked before the maps, but comes last.
  expect(host.sent.slice(5)).toEqual([
    'depot gate',
    'depot doors',
    'depot yard',
    'depot maps',
    'depot users',
  ]);
});

test('what is known already is renewed, though polls would take every turn for questions', async () => {
  const host = new Host();
  const over = new AbortController();
  const poll = async (list: string) => {
    while (!over.signal.aborted) await host.ask(list);
  };
  // Six polls for four turns: one question of a higher rank than a renewal is waiting at any time,
  // so by rank alone the renewals would never be sent.
  for (const list of [1, 2, 3, 4, 5, 6]) void poll(`depot ${list}`);
  for (const camera of ['gate', 'yard']) void host.watch(`depot ${camera}`, over.signal);
  const renewed = ['cameras', 'triggers'].map((list) => `depot ${list}`);
  for (const list of renewed) void host.ask(list, { rank: 'renewal' });
  // The two checks enclose the moment from which waiting counts for more than rank: later than 9
  // seconds, and no later than 11.
  await pass(9000);
  expect(host.sent).not.toContain(renewed[0]);
  await pass(2000);
  over.abort();
  expect(host.sent).toEqual(expect.arrayContaining(renewed));
});

test('what somebody asks for has its turn soon, however many renewals have waited for long', async () => {
  const host = new Host();
  const over = new AbortController();
  host.slow.add('depot');
  // At 5 seconds each, 180 renewals would fill four turns for 45 rounds, or 225 seconds. The
  // question that comes after 11 seconds must not queue behind them, though they have waited for
  // longer.
  for (let list = 0; list < 180; list++) void host.ask(`depot ${list}`, { rank: 'renewal' });
  for (const camera of ['gate', 'yard', 'dock']) void host.watch(`depot ${camera}`, over.signal);
  await pass(11_000);
  void host.ask('depot presets');
  await pass(15_000);
  over.abort();
  expect(host.sent).toContain('depot presets');
});

test('what nobody wants any more by its turn is never sent', async () => {
  const host = new Host();
  const withdrawn = new AbortController();
  // These fill the four turns, so that the next question is still waiting when it is withdrawn.
  const sent = [1, 2, 3, 4].map((list) => host.ask(`depot ${list}`));
  const answer = host.ask('depot maps', { signal: withdrawn.signal });
  withdrawn.abort('gone on');
  await expect(answer).rejects.toBe('gone on');
  // Here the turn does come, but `send` gives nothing. That ends the errand with undefined instead
  // of an error.
  const unwanted = host.ask('depot views', { send: () => undefined });
  await pass(100);
  await Promise.all(sent);
  expect(await unwanted).toBeUndefined();
  expect(host.sent).toHaveLength(4);
});

test('what is given up in the moment of its turn is not sent, and what nobody reads to its end is cut', async () => {
  const host = new Host();
  const withdrawn = new AbortController();
  const answer = host.ask('depot gate', { signal: withdrawn.signal });
  // A turn is free, but takeTurn is awaited, so this abort comes between getting the turn and
  // sending. The look at the connection's signal just before `send` is what stops it.
  withdrawn.abort('gone on');
  await expect(answer).rejects.toBe('gone on');
  expect(host.sent).toEqual([]);

  let connection: AbortSignal | undefined;
  const send = async (signal: AbortSignal) => {
    connection = signal;
    return new Response('a long page');
  };
  await expect(host.ask('depot gate', { send, read: () => Promise.reject('no picture') })).rejects.toBe(
    'no picture',
  );
  // The reply had come, but its body was not read. Unless the connection is aborted, it could stay
  // occupied in a browser.
  expect(connection?.aborted).toBe(true);
});

test('recorders that hang share one turn, and are heard when they are back', async () => {
  const host = new Host();
  const returned: string[] = [];
  // Tells of a recorder once for its return, not once for each of its answers: three questions
  // wait at each of the two.
  const stop = followReturns((_host, recorder) => returned.push(recorder));
  const over = new AbortController();
  const counts = ['1', '2', '3'].map((camera) => host.watch(`depot ${camera}`, over.signal));
  host.hanging.add('mill').add('quay');
  const answers = ['mill', 'quay'].flatMap((recorder) =>
    ['cameras', 'doors', 'status'].map((list) => host.ask(`${recorder} ${list}`)),
  );
  await pass(7000);
  expect(isSilent(host.address, 'mill') && isSilent(host.address, 'quay')).toBe(true);
  expect(isSilent(host.address, 'depot')).toBe(false);
  const connected = () => host.connected.filter((what) => !what.startsWith('depot'));
  const tried = new Set<string>();
  for (let time = 0; time < 30_000; time += 1000) {
    await pass(1000);
    // Both silent recorders together hold exactly one connection at each look. The set below shows
    // that they take turns in it.
    expect(connected()).toHaveLength(1);
    for (const what of connected()) tried.add(what.split(' ')[0] ?? '');
  }
  expect([...tried].sort()).toEqual(['mill', 'quay']);

  host.hanging.clear();
  // The questions sent before are lost for good, so all six answers depend on further trials
  // within this time.
  await pass(40_000);
  expect(await Promise.all(answers)).toHaveLength(6);
  expect(returned.sort()).toEqual(['mill', 'quay']);
  stop();
  over.abort();
  await pass(500);
  // 7, 30 and 40 seconds at two pictures a second make 154. The few that may be missing are those
  // held up before the silence was noticed.
  for (const count of await Promise.all(counts)) expect(count).toBeGreaterThan(145); // of 154
});

test('a recorder that refuses every connection for a while is heard when it is back', async () => {
  const host = new Host();
  const returned: string[] = [];
  onTestFinished(followReturns((_host, recorder) => returned.push(recorder)));
  const refuse = { send: () => Promise.reject(new TypeError('Failed to fetch')) };
  // Three failures within two seconds are not yet a silence, so the answer after them is no
  // return. Below, two failures five seconds apart are enough.
  for (const pause of [0, 1000, 1000]) {
    await pass(pause);
    await expect(host.ask('mill cameras', refuse)).rejects.toThrow('Failed');
  }
  // The answer needs 50 milliseconds of the fake clock. Awaited without `pass` beside it, it would
  // never come.
  await Promise.all([host.ask('mill cameras'), pass(100)]);
  expect(returned).toEqual([]); // it was only a moment

  for (const pause of [0, 5000]) {
    await pass(pause);
    await expect(host.ask('mill cameras', refuse)).rejects.toThrow('Failed');
  }
  expect(isSilent(host.address, 'mill')).toBe(true);
  await Promise.all([host.ask('mill cameras'), pass(100)]);
  expect(returned).toEqual(['mill']);
});

test('slow recorders are all heard, though nobody waits for a picture longer than a trial lasts', async () => {
  const host = new Host();
  const over = new AbortController();
  void host.watch('depot gate', over.signal);
  const heard = new Set<string>();
  const show = async (recorder: string) => {
    for (let count = 0; count < 20; count++) {
      const owner = new AbortController();
      // The ten seconds run from the turn, not from the question, so waiting for a turn doesn't
      // use them up.
      const onTurn = () => void setTimeout(() => owner.abort(), 10_000);
      // A picture that is given up counts as not heard, and the loop asks for it again.
      await host.ask(`${recorder} gate`, { rank: 'picture', signal: owner.signal, onTurn }).then(
        () => heard.add(recorder),
        () => {},
      );
      await sleep(100);
    }
  };
  for (const recorder of ['mill', 'quay', 'lock', 'barn', 'weir', 'ford']) {
    host.slow.add(recorder);
    void show(recorder);
    // Sets the recorders apart in time, so that they don't all ask in the same moment.
    await pass(70);
  }
  await pass(60_000);
  expect(heard.size).toBe(6);
  over.abort();
});

test('a slow recorder is asked everything once, as long as nobody else needs its turns', async () => {
  const host = new Host();
  host.slow.add('mill');
  const lists = [1, 2, 3, 4, 5, 6, 7, 8].map((list) => `mill ${list}`);
  const answers = lists.map((list) => host.ask(list));
  // Eight lists in four turns are two rounds of 5 seconds, done after 10. If one were cut off and
  // sent again, it would stand twice in `sent`.
  await pass(10_500);
  expect(await Promise.all(answers)).toEqual(lists);
  expect(host.sent).toEqual(lists);
});

test('a camera that has to wake up is asked once, however many recorders hang and pictures wait', async () => {
  const host = new Host();
  const over = new AbortController();
  host.hanging.add('mill').add('quay');
  for (const recorder of host.hanging) void host.ask(`${recorder} cameras`);
  for (const camera of [1, 2, 3, 4, 5, 6, 7, 8]) void host.watch(`depot ${camera}`, over.signal);
  await pass(10_000);
  host.slow.add('depot yard');
  // The answer takes 5 seconds, which leaves one for getting a turn. The recorder is well known to
  // answer, and only this camera is slow.
  await Promise.all([host.ask('depot yard', { rank: 'picture' }), pass(6000)]);
  expect(host.sent.filter((what) => what === 'depot yard')).toHaveLength(1);
  over.abort();
});

test('a log-in to a slow recorder is sent once, however many pictures wait and whatever else hangs', async () => {
  const host = new Host();
  const over = new AbortController();
  for (let panel = 0; panel < 8; panel++) void host.watch('depot gate', over.signal);
  host.hanging.add('quay');
  void host.ask('quay cameras');
  await pass(8000);
  host.slow.add('mill');
  // Nothing has been heard from this recorder before, so its 5 seconds look like those of one that
  // hangs. Half a second is left for the turn.
  await Promise.all([host.ask('mill logIn', { rank: 'logIn', opens: true }), pass(5500)]);
  expect(host.sent.filter((what) => what === 'mill logIn')).toHaveLength(1);
  over.abort();
});

test('a long answer arrives to its end, though its recorder answers nothing else meanwhile', async () => {
  const host = new Host();
  const over = new AbortController();
  // The reply itself is there at once, and only its body takes 15 seconds. sendInTurn notes the
  // recorder as heard before it begins to read.
  const read = (response: Response) => sleep(15_000).then(() => response.text());
  let connection: AbortSignal | undefined;
  const send = async (signal: AbortSignal) => {
    connection = signal;
    return new Response('a long list');
  };
  const answer = host.ask('mill cameras', { send, read });
  await pass(1000);
  host.hanging.add('mill');
  for (const list of [1, 2, 3, 4]) void host.ask(`mill ${list}`);
  for (let panel = 0; panel < 8; panel++) void host.watch('depot gate', over.signal);
  await pass(13_000);
  // 14 seconds after the question, the body is still on its way. Neither the four unanswered lists
  // nor the pictures in need of turns may cut it off.
  expect([connection?.aborted, isSilent(host.address, 'mill')]).toEqual([false, false]);
  await Promise.all([answer, pass(2000)]);
  over.abort();
});

test('a search that hangs keeps no other silent recorder from being heard again', async () => {
  const host = new Host();
  host.hanging.add('mill').add('quay');
  const owner = new AbortController();
  const lists = ['mill', 'quay'].map((recorder) => host.ask(`${recorder} cameras`, { signal: owner.signal }));
  await pass(4000);
  owner.abort('gone on');
  for (const list of lists) await expect(list).rejects.toBe('gone on');
  void host.ask('mill search', { takesLong: true });
  host.hanging.delete('quay');
  // The search hangs all the while, so the other recorder can only be heard if it is tried beside
  // it. At the end, the search must still be connected.
  await Promise.all([host.ask('quay cameras'), pass(21_000)]);
  expect(host.connected).toEqual(['mill search']);
});

test('a list that hangs holds up no other one of its recorder', async () => {
  const host = new Host();
  host.hanging.add('depot maps');
  void host.ask('depot maps');
  await pass(1000);
  // An answer to another list shows that the recorder is alive. The hanging one then stays
  // connected and is not taken for a sign of silence.
  await Promise.all([host.ask('depot cameras'), pass(100)]);
  await pass(3000);
  expect(isSilent(host.address, 'depot')).toBe(false);
  await Promise.all([host.ask('depot cameras'), pass(100)]);
  expect(host.connected).toEqual(['depot maps']);
});

test.each([
  {
    hung: 'cameras beside others',
    names: ['depot 4', 'depot 5', 'depot 6', 'depot 7', 'depot 8', 'depot 9'],
  },
  { hung: 'recorders', names: ['mill 1', 'quay 1', 'lock 1', 'barn 1', 'weir 1', 'ford 1'] },
  { hung: 'cameras of one recorder', names: Array.from({ length: 16 }, (_, index) => `mill ${index}`) },
])('$hung that stop answering, all at once, soon leave their turns to the others', async ({ names }) => {
  const host = new Host();
  const over = new AbortController();
  for (const name of names) void host.watch(name, over.signal);
  const counts = ['1', '2', '3'].map((camera) => host.watch(`depot ${camera}`, over.signal));
  await pass(2000);
  // Also catches the pictures under way, so these hold their turns until they are cut off.
  for (const name of names) host.hanging.add(name);
  await pass(38_000);
  over.abort();
  await pass(500);
  // All turns are taken for three seconds, or for six where one recorder has very many cameras.
  for (const count of await Promise.all(counts)) expect(count).toBeGreaterThan(65); // of 80
});

test('a question to several recorders is given up as soon as one of them turns out to be silent', async () => {
  const host = new Host();
  host.hanging.add('mill').add('depot views');
  // Both values of `s` are joined, so sendInTurn treats the question as one to "depot mill". The
  // host itself still answers by the first word of `what`.
  const address = `${host.address}views?s=depot&s=mill`;
  const askBoth = (rank: Rank = 'detail') =>
    host.ask('depot views', { address, rank, endsInSilence: rank === 'atOnce' });
  // The expectations are attached before time passes, so that no rejection goes unhandled
  // meanwhile.
  const answers = [askBoth(), askBoth(), askBoth('atOnce')].map((answer) =>
    expect(answer).rejects.toThrow('silent'),
  );
  await pass(1000);
  // This question alone shows that mill is silent. The three to both recorders end with that, also
  // the one that takes no turn.
  void host.ask('mill status');
  await Promise.all([pass(3500), ...answers]);
  expect(host.connected).toEqual(['mill status']);
  host.hanging.delete('depot views');
  // Sent in spite of the silence of mill, and answered.
  await Promise.all([askBoth(), pass(100)]);
});

test('searches keep their turns, and leave one free', async () => {
  const host = new Host();
  host.hanging.add('mill');
  for (const search of [1, 2, 3, 4]) void host.ask(`mill ${search}`, { takesLong: true });
  await pass(20_000);
  // The fourth search waits although one turn is free. The other three are not cut off in 20
  // seconds, unlike what hangs without `takesLong`.
  expect(host.connected).toEqual(['mill 1', 'mill 2', 'mill 3']);
  await Promise.all([host.ask('depot cameras'), pass(100)]);
});

test('what a dead spot has swallowed is sent again with the first answer, or when the network says so', async () => {
  const host = new Host();
  await Promise.all([host.ask('depot cameras'), host.ask('mill cameras'), pass(100)]);
  for (const event of ['an answer', 'the network']) {
    host.hanging.add('depot').add('mill');
    const answers = [host.ask('depot cameras'), host.ask('mill cameras')];
    await pass(5000);
    host.hanging.clear();
    // Takes no turn, so it gets through while the others hang. Its answer takes 50 milliseconds
    // and theirs after it 50 more, well within the 200.
    if (event === 'an answer') void host.ask('depot status', { rank: 'atOnce' });
    else dispatchEvent(new Event('online'));
    await pass(200);
    expect(await Promise.all(answers)).toEqual(['depot cameras', 'mill cameras']);
  }
});

test.each([
  { sign: 'another recorder answers', isAsked: true, within: 1000 },
  { sign: 'it is asked on', isAsked: false, within: 21_000 },
])(
  'after a dead spot, video is back once $sign, however many have never answered',
  async ({ isAsked, within }) => {
    const host = new Host();
    for (const recorder of ['mill', 'quay', 'lock', 'barn']) {
      host.hanging.add(recorder);
      // These never answer and want to be tried as well, so they compete with the two recorders
      // that come back.
      void host.ask(`${recorder} cameras`);
    }
    const over = new AbortController();
    for (const camera of [1, 2, 3, 4]) void host.watch(`gate ${camera}`, over.signal);
    await pass(20_000);
    host.hanging.add('gate').add('depot');
    void host.ask('depot status');
    await pass(20_000);
    host.hanging.delete('gate');
    host.hanging.delete('depot');
    // Only what is sent after the return counts. All four cameras have to be among it, not just
    // the one that was tried.
    host.sent.length = 0;
    if (isAsked) void host.ask('depot doors', { rank: 'atOnce' });
    await pass(within);
    expect(new Set(host.sent.filter((what) => what.startsWith('gate')))).toHaveLength(4);
    over.abort();
  },
);

test('what was lost on its way is sent again when somebody needs its recorder', async () => {
  const host = new Host();
  host.hanging.add('mill logIn').add('depot doors');
  const lost = [host.ask('mill logIn'), host.ask('depot doors')];
  // One recorder has answered something else since, the other nothing at all. `tryAnew` has to
  // bring back the lost question in both cases.
  await Promise.all([host.ask('depot cameras'), pass(100)]);
  await pass(5000);
  host.hanging.clear();
  for (const recorder of ['mill', 'depot']) {
    tryAnew(host.address, recorder);
    await pass(100);
  }
  expect(await Promise.all(lost)).toEqual(['mill logIn', 'depot doors']);
});

test('a silent recorder is tried at once when somebody needs it, and dropped at its log-out', async () => {
  const host = new Host();
  host.hanging.add('mill').add('quay');
  await Promise.all([host.ask('depot cameras'), pass(100)]);
  const begun: string[] = [];
  const cameras = host.ask('quay cameras', { onTurn: () => begun.push('quay') });
  const doors = host.ask('mill doors');
  await pass(4000);
  // Which of the two is being tried at this moment is left open. The test goes on with the one
  // that is waiting.
  const [tried] = host.connected;
  const other = tried === 'mill doors' ? 'quay' : 'mill';
  host.hanging.delete(other);
  tryAnew(host.address, other);
  await pass(100);
  expect(isSilent(host.address, other)).toBe(false);
  // The question of the recorder that was not tried anew is still unanswered, and ends with its
  // session.
  const left = other === 'mill' ? cameras : doors;
  giveUpAll(host.address, other === 'mill' ? 'quay' : 'mill');
  await expect(left).rejects.toThrow('The session has ended.');
  // `onTurn` is expected once for the question, even if it has been sent more than once.
  expect(begun).toEqual(['quay']);
});
