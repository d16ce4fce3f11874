/**
 * Gives the page `microphone`: how often it was asked for, when it was last granted, in milliseconds since 1970, and how many
 * of its tracks are open. Whoever asks waits as long as `delay` says.
 */
Object.assign(
  window,
  (() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    const tracks: MediaStreamTrack[] = [];
    const microphone = {
      delay: 0,
      asked: 0,
      grantedAt: 0,
      countOpen: () => tracks.filter(({ readyState }) => readyState === 'live').length,
    };
    mediaDevices.getUserMedia = async (wishes) => {
      microphone.asked += 1;
      if (microphone.delay > 0) await new Promise((resolve) => setTimeout(resolve, microphone.delay));
      const stream = await open(wishes);
      tracks.push(...stream.getTracks());
      microphone.grantedAt = Date.now();
      return stream;
    };
    return { microphone };
  })(),
);
