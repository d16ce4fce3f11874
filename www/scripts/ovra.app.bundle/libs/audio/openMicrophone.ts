import { type AudioInputBridge, getPhoneShell } from '../../host/phoneShell';
import workletAddress from './captureWorklet?worker&url';

/** `refused`: the user or the system doesn't allow it. `busy`: somebody else has it. */
export type MicrophoneFailure = 'refused' | 'busy' | 'missing';

type MicrophoneRequest = {
  /** Samples a second that would suit best. */
  frequency: number;
  onSamples: (samples: Float32Array, rate: number) => void;
  /** The microphone isn't granted, or is taken away later on. */
  onFailure: (failure: MicrophoneFailure) => void;
  /** Closes the microphone at once, and also one that is granted only then. */
  signal: AbortSignal;
};

/** Asks for the microphone. Call it within the user's press: some browsers let no sound begin outside of one. */
export function openMicrophone(request: MicrophoneRequest): void {
  const bridge = getPhoneShell()?.audioInput;
  const opening = bridge ? openPhoneInput(bridge, request) : openBrowserInput(request);
  opening.catch((error) => {
    if (!request.signal.aborted) request.onFailure(bridge ? 'refused' : readFailure(error));
  });
}

function readFailure(error: unknown): MicrophoneFailure {
  const name = error instanceof DOMException ? error.name : '';
  if (name === 'NotAllowedError') return 'refused';
  return name === 'NotFoundError' ? 'missing' : 'busy';
}

async function openPhoneInput(bridge: AudioInputBridge, request: MicrophoneRequest): Promise<void> {
  const { frequency, onSamples, onFailure, signal } = request;
  const close = await bridge.open({
    sampleRate: frequency,
    bufferSize: Math.round(frequency / 10),
    onSamples(samples) {
      if (!signal.aborted)
        onSamples(
          Float32Array.from(samples, (sample) => sample / 0x8000),
          frequency,
        );
    },
    onError: () => !signal.aborted && onFailure('refused'),
  });
  whenAborted(signal, close);
}

async function openBrowserInput({
  frequency,
  onSamples,
  onFailure,
  signal,
}: MicrophoneRequest): Promise<void> {
  const { context, isReady } = wakeContext();
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, sampleRate: frequency },
  });
  const tracks = stream.getTracks();
  whenAborted(signal, () => {
    for (const track of tracks) track.stop();
  });
  for (const track of tracks) track.onended = () => onFailure('busy'); // unplugged, or taken for a call
  void context.resume(); // now that the user is recording, this is allowed everywhere
  await isReady;
  if (signal.aborted) return;

  const source = context.createMediaStreamSource(stream);
  const capture = new AudioWorkletNode(context, 'capture', { channelCount: 1, channelCountMode: 'explicit' });
  capture.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onSamples(data, context.sampleRate);
  source.connect(capture).connect(context.destination); // it only runs on the way to the output, and gives silence
  whenAborted(signal, () => {
    capture.port.onmessage = null;
    capture.port.postMessage('over');
    source.disconnect();
    capture.disconnect();
    void context.suspend();
  });
}

let captureContext: { context: AudioContext; isReady: Promise<void> } | undefined;

/** The same context serves every press: it takes a while to make one, and browsers allow only a few. */
function wakeContext() {
  if (!captureContext) {
    const context = new AudioContext();
    captureContext = { context, isReady: context.audioWorklet.addModule(workletAddress) };
    captureContext.isReady.catch(() => {
      captureContext = undefined; // the next press tries again
      void context.close();
    });
  }
  void captureContext.context.resume();
  return captureContext;
}

function whenAborted(signal: AbortSignal, close: () => void): void {
  if (signal.aborted) close();
  else signal.addEventListener('abort', close, { once: true });
}
