import { type End, replace } from './replace';

/** Up to Safari 17 or so, the time that is heard is divided by the sample rate, and so near 0 for ever. */
export function tellNoHeardTime(): End {
  const { getOutputTimestamp } = AudioContext.prototype;
  return replace(AudioContext.prototype, 'getOutputTimestamp', {
    value(this: AudioContext) {
      const { contextTime = 0, performanceTime } = getOutputTimestamp.call(this);
      return { contextTime: contextTime / this.sampleRate, performanceTime };
    },
  });
}

/** How a call leaves sound: it goes on by itself, once the page asks for it, or only within a touch. */
export type Leaving = 'running' | 'suspended' | 'locked';

let call: Leaving | 'lasting' = 'running';

/**
 * What has become of each context that the page has used. One that was `asked` to go on during a call is `dead` from the next time on:
 * it says that it runs, and its time stands.
 */
const contexts = new Map<AudioContext, 'sound' | 'asked' | 'dead'>();

const getOwnState = (context: AudioContext): AudioContextState =>
  Reflect.get(BaseAudioContext.prototype, 'state', context);

function change(context: AudioContext, fate = contexts.get(context) ?? 'sound'): void {
  contexts.set(context, fate);
  context.dispatchEvent(new Event('statechange'));
}

/** On iPhones, a call takes the sound of all pages, as do the assistant and a locked screen. See `beginCall` and `endCall`. */
export function loseSoundToCalls(): End {
  const { prototype } = AudioContext;
  const { resume, suspend } = prototype;
  const ends = [
    replace(prototype, 'state', {
      get(this: AudioContext) {
        const fate = contexts.get(this) ?? 'sound';
        contexts.set(this, fate);
        const state = getOwnState(this);
        if (state === 'closed') return state;
        if (call === 'lasting') return 'interrupted';
        return fate === 'dead' ? 'running' : state;
      },
    }),
    replace(prototype, 'resume', {
      async value(this: AudioContext) {
        const fate = contexts.get(this) ?? 'sound';
        if (call === 'lasting') {
          contexts.set(this, 'asked');
          throw new DOMException('A call has the sound.', 'InvalidStateError');
        }
        if (call === 'locked' && !navigator.userActivation.isActive) {
          throw new DOMException('Nobody has touched the page.', 'NotAllowedError');
        }
        if (fate === 'sound') await resume.call(this);
        else change(this, 'dead');
      },
    }),
    replace(prototype, 'suspend', {
      async value(this: AudioContext) {
        if (contexts.get(this) === 'dead') change(this, 'asked');
        else await suspend.call(this);
      },
    }),
  ];
  return () => {
    call = 'running';
    contexts.clear();
    for (const end of ends) end();
  };
}

/** Those that were heard when the call began. */
let taken: readonly AudioContext[] = [];

export async function beginCall(): Promise<void> {
  const open = [...contexts.keys()].filter((context) => getOwnState(context) !== 'closed');
  taken = open.filter((context) => getOwnState(context) === 'running');
  await Promise.all(taken.map((context) => context.suspend()));
  call = 'lasting';
  for (const context of open) change(context);
}

export function endCall(leaving: Leaving): void {
  call = leaving;
  if (leaving === 'running') for (const context of taken) void context.resume();
  else for (const context of contexts.keys()) change(context);
}
