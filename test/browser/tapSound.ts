/** A stretch of what an audio context has put out. */
export type HeardSound = {
  /** Samples a second. */
  rate: number;
  /** When the first of the samples is heard, in milliseconds as `performance.now()` counts them. */
  time: number;
  samples: Float32Array;
};

export type SoundTap = {
  /** Everything since the last call, or nothing where no sound was put out yet. */
  take(): HeardSound | undefined;
};

declare global {
  interface Window {
    soundTap?: SoundTap;
  }
}

/**
 * Listens to every sample that reaches the output of the page's audio context, from the next one that is connected to
 * it. It needs nothing but itself, so that `addInitScript` can take it to any page, which then has `window.soundTap`.
 */
export function tapSound(): SoundTap {
  if (window.soundTap) return window.soundTap;
  type Outlet = { node: GainNode; firstFrame: number; blocks: Float32Array[] };
  const outlets = new Map<BaseAudioContext, Outlet>();
  const { disconnect } = AudioNode.prototype;
  const { getOutputTimestamp } = AudioContext.prototype; // a page may be given one that errs
  const connect: (this: AudioNode, target: AudioNode) => AudioNode = AudioNode.prototype.connect;
  const recorder = `registerProcessor('tap', class extends AudioWorkletProcessor {
    #blocks = [];
    #frame = currentFrame;
    process([[samples]]) {
      if (this.#blocks.length === 0) this.#frame = currentFrame;
      this.#blocks.push(samples ? samples.slice() : new Float32Array(128));
      if (this.#blocks.length < 8) return true;
      this.port.postMessage({ frame: this.#frame, blocks: this.#blocks });
      this.#blocks = [];
      return true;
    }
  });`;

  const open = (context: BaseAudioContext): Outlet => {
    const outlet: Outlet = { node: context.createGain(), firstFrame: 0, blocks: [] };
    outlets.set(context, outlet);
    connect.call(outlet.node, context.destination);
    const module = URL.createObjectURL(new Blob([recorder], { type: 'text/javascript' }));
    void context.audioWorklet.addModule(module).then(() => {
      URL.revokeObjectURL(module);
      const tap = new AudioWorkletNode(context, 'tap', { channelCount: 1, channelCountMode: 'explicit' });
      tap.port.onmessage = ({ data }: MessageEvent<{ frame: number; blocks: Float32Array[] }>) => {
        if (outlet.blocks.length === 0) outlet.firstFrame = data.frame;
        outlet.blocks.push(...data.blocks);
      };
      connect.call(outlet.node, tap);
      connect.call(tap, context.destination); // what isn't connected to the output isn't run
    });
    return outlet;
  };
  const redirect = (target: unknown) =>
    target instanceof AudioDestinationNode
      ? (outlets.get(target.context) ?? open(target.context)).node
      : target;

  // Both have several forms; only their first argument matters here.
  AudioNode.prototype.connect = function (this: AudioNode, target: unknown, ...rest: unknown[]) {
    Reflect.apply(connect, this, [redirect(target), ...rest]);
    return target;
  } as typeof AudioNode.prototype.connect;
  AudioNode.prototype.disconnect = function (this: AudioNode, ...targets: unknown[]) {
    Reflect.apply(disconnect, this, targets.map(redirect));
  } as typeof disconnect;

  const take = (): HeardSound | undefined => {
    const [context, outlet] = [...outlets].findLast(([, { blocks }]) => blocks.length > 0) ?? [];
    if (!(context instanceof AudioContext) || !outlet) return undefined;
    const samples = new Float32Array(outlet.blocks.length * 128);
    for (const [index, block] of outlet.blocks.entries()) samples.set(block, index * 128);
    outlet.blocks = [];
    const { contextTime = 0, performanceTime = 0 } = getOutputTimestamp.call(context);
    const rate = context.sampleRate;
    return { rate, time: performanceTime + (outlet.firstFrame / rate - contextTime) * 1000, samples };
  };
  window.soundTap = { take };
  return window.soundTap;
}
