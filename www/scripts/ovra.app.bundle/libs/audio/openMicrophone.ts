import { noop } from 'es-toolkit';
import { type AudioInputBridge, getPhoneShell } from '../../host/phoneShell';
import { audioOutput } from './audioOutput';
import workletAddress from './captureWorklet?worker&url';

/** Milliseconds that an open microphone may take to be heard, as that of wireless headphones does, and may then pause. */
const PATIENCE = { first: 3000, next: 1000 };

/** Milliseconds between two looks at that. While the page is busy no sound gets here, and no time counts either. */
const LOOK = 250;

/**
 * `refused`: the user or the system doesn't allow it. `busy`: somebody else has it. `missing`: there is none. `silent`: it is
 * open, but gives no sound.
 */
export type MicrophoneFailure = 'refused' | 'busy' | 'missing' | 'silent';

type MicrophoneRequest = {
  /** Samples a second that would suit best. */
  frequency: number;
  /** The microphone is open, which it isn't while the user is asked whether it may be. */
  onOpen: () => void;
  onSamples: (samples: Float32Array, rate: number) => void;
  /** The microphone isn't granted, or is taken away later on. */
  onFailure: (failure: MicrophoneFailure) => void;
  /**
   * Closes the microphone at once, and also one that is granted only then. After that, only a refusal is still told: to
   * answer the question whether it's allowed, the user takes the finger off the button.
   */
  signal: AbortSignal;
};

/** Asks for the microphone. Call it within the user's press: some browsers let no sound begin outside of one. */
export function openMicrophone(request: MicrophoneRequest): void {
  const { signal } = request;
  const onFailure = (failure: MicrophoneFailure) => {
    if (!signal.aborted) request.onFailure(failure);
  };
  const conclude = (failure: MicrophoneFailure) =>
    failure === 'refused' ? request.onFailure(failure) : onFailure(failure);
  whenAborted(signal, audioOutput.letTalk());
  const bridge = getPhoneShell()?.audioInput;
  if (bridge) openPhoneInput(bridge, { ...request, onFailure }).catch(() => conclude('refused'));
  else openBrowserInput({ ...request, onFailure }).catch((error) => conclude(readFailure(error)));
}

function readFailure(error: unknown): MicrophoneFailure {
  const name = error instanceof DOMException ? error.name : '';
  if (name === 'NotAllowedError') return 'refused';
  return name === 'NotFoundError' ? 'missing' : 'busy';
}

/**
 * Watches over a microphone that has just been opened: the user would go on talking to nobody.
 *
 * @returns to be called with whatever it gives
 */
function expectSound({ onOpen, onFailure, signal }: MicrophoneRequest): () => void {
  onOpen();
  let patience = PATIENCE.first;
  const timer = setInterval(() => {
    patience -= LOOK;
    if (patience <= 0) onFailure('silent');
  }, LOOK);
  whenAborted(signal, () => clearInterval(timer));
  return () => {
    patience = PATIENCE.next;
  };
}

async function openPhoneInput(bridge: AudioInputBridge, request: MicrophoneRequest): Promise<void> {
  const { frequency, signal } = request;
  let noteSound = noop; // while the user is asked, nobody counts
  const onSamples = (samples: Int16Array) => {
    if (signal.aborted || samples.length === 0) return;
    noteSound();
    const levels = Float32Array.from(samples, (sample) => sample / 0x8000);
    request.onSamples(levels, frequency);
  };
  const close = await bridge.open({
    sampleRate: frequency,
    bufferSize: Math.round(frequency / 10),
    onSamples,
    onError: () => request.onFailure('busy'), // as for a call; whoever isn't allowed to has it fail to open
  });
  whenAborted(signal, close);
  noteSound = expectSound(request);
}

async function openBrowserInput(request: MicrophoneRequest): Promise<void> {
  const { frequency, onSamples, onFailure, signal } = request;
  const { context, isReady } = wakeContext();
  let isSounding = false;
  whenAborted(signal, () => {
    // Without sound it may be dead, as an iPhone leaves it after a call.
    if (isSounding) void context.suspend();
    else giveUp(context);
  });
  const wish = { audio: { channelCount: 1, sampleRate: frequency } };
  const stream = await navigator.mediaDevices.getUserMedia(wish);
  const tracks = stream.getTracks();
  whenAborted(signal, () => {
    for (const track of tracks) track.stop();
  });
  if (signal.aborted) return;
  for (const track of tracks) track.onended = () => onFailure('busy'); // unplugged, or taken for a call
  context.resume().catch(noop); // a page that records may do so in every browser, however long the user was asked
  await isReady;
  if (signal.aborted) return;

  const source = context.createMediaStreamSource(stream);
  const capture = new AudioWorkletNode(context, 'capture', { channelCount: 1, channelCountMode: 'explicit' });
  const noteSound = expectSound({
    ...request,
    onFailure(failure) {
      isSounding = false;
      onFailure(failure);
    },
  });
  capture.port.onmessage = ({ data }: MessageEvent<Float32Array>) => {
    if (tracks.some(({ muted }) => muted)) return; // the system has taken the sound away, and gives silence
    isSounding = true;
    noteSound();
    onSamples(data, context.sampleRate);
  };
  source.connect(capture).connect(context.destination); // it only runs on the way to the output, and gives silence
  whenAborted(signal, () => {
    capture.port.onmessage = null;
    capture.port.postMessage('over');
    source.disconnect();
    capture.disconnect();
  });
}

let captureContext: { context: AudioContext; isReady: Promise<void> } | undefined;

/** The same context serves every press: it takes a while to make one, and browsers allow only a few. */
function wakeContext() {
  if (!captureContext) {
    const context = new AudioContext();
    captureContext = { context, isReady: context.audioWorklet.addModule(workletAddress) };
    captureContext.isReady.catch(() => giveUp(context));
  }
  captureContext.context.resume().catch(noop); // as during a call
  return captureContext;
}

/** The next press gets another one. */
function giveUp(context: AudioContext): void {
  if (captureContext?.context !== context) return;
  captureContext = undefined;
  void context.close();
}

function whenAborted(signal: AbortSignal, close: () => void): void {
  if (signal.aborted) close();
  else signal.addEventListener('abort', close, { once: true });
}
