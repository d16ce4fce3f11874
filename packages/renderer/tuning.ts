/** Every number that decides how playing feels, with its reason. Times are in milliseconds. */

/** For a candidate that doesn't know its own: fluid enough to steer a camera by. */
export const UNKNOWN_FRAME_RATE = 10;

export const PATIENCE = {
  /** A live picture that is older than this must not pass for live. */
  liveLate: 3000,
  /** A recorded picture may trail the playback time by this much before the viewer is told. */
  recordedLate: 1000,
  /** A candidate that stays silent for so long has failed. Cameras take seconds to wake up. */
  silence: 10_000,
  /**
   * One that is to replace a stream that plays has so much longer for its first picture. On a busy machine a decoder takes
   * seconds to start, and then more to catch up. Given up before that, it would never get there.
   */
  successor: 10_000,
  /** A log-in that has ended is replaced within this. A recording that is refused for longer is not meant for the user. */
  login: 30_000,
  /** Slow cameras get at least the time of so many frames. */
  frames: 3,
  /** So many unreadable frames in a row are no accident: the stream is something else than it says. */
  unreadableFrames: 10,
};

export const RETRY = {
  /** The pause after everything has failed doubles: soon back after a hiccup, no burden in a long outage. */
  firstPause: 1000,
  longestPause: 30_000,
  /** A stream that breaks after every frame is opened no more often than this. */
  reopenInterval: 1000,
  /** Before the next attempt where a recording is refused. The playback time waits the first time, and then runs on. */
  refusedPause: 2000,
};

/**
 * Before a player asks again for a recorded frame that its web service has yet to fetch. That may be done in a moment, or take
 * minutes, and up to sixteen players wait.
 */
export const POSTPONEMENT = { firstPause: 250, longestPause: 4000 };

/** A candidate that has failed leaves its place to another one, and is then tried beside that. */
export const SET_ASIDE = {
  /** Doubles with each failure, since two streams at a time are a burden. One that was steady before begins anew. */
  firstPause: 10_000,
  longestPause: 600_000,
};

/** How well a stream plays. */
export const HEALTH = {
  /** What was longer ago says little of now. */
  memory: 20_000,
  /** A picture is fresh for so long, or for the time of some frames. Cameras send fewer when nothing moves. */
  reach: 1500,
  /** Below this fresh part of the time, another stream is the better one. */
  bad: 0.7,
  /** One that has hardly begun isn't called bad, and one that still plays isn't given up so soon. */
  firstLook: 2000,
  proof: 8000,
  /** A stall of the network now and then is normal. */
  steady: 0.85,
  /** Beyond this delay, the network doesn't carry a stream. The margin of a video element grows by less. */
  mostArrears: 300,
  /** Some cameras stamp their frames with whole seconds, so only the quickest one of more than a second tells the delay. */
  lagSpan: 1200,
};

/** Where live video plays well, another stream has to prove itself beside it, unseen. */
export const TRIAL = {
  /** A stream that has played well for so long may be followed by a larger one, */
  pause: 500,
  /** which is so many times as wide, and after a success so many times more. */
  step: 2,
  /** Where the first frame was there within so many milliseconds, the first step is a larger one: so the picture is sharp soon. */
  quick: 200,
  firstStep: 3,
  /** So long it has to play well, within the longest time that it has. */
  proof: 2000,
  longest: 6000,
  /** Meanwhile, the picture that is seen may stand still for this time. The viewer is told of a longer one. */
  stall: 1500,
};

/** Milliseconds without a change after which a panel has its new size. A finger may still be zooming, or a page turning. */
export const SIZE_REST = 400;

/** So long after another panel has covered it, a player rests: whoever only has a short look finds all pictures moving. */
export const COVERED_REST = 2500;

/** What is done in passing takes so much of every refresh of the screen, and leaves the page the rest. */
export const PASSING = { time: 5, interval: 16 };

/** How late the frames of a live WebSocket may be, measured by the quickest of them. */
export const LIVE_DELAY = {
  /** Beyond this a frame counts as none. Some cameras stamp theirs with whole seconds, and a network may stall for one. */
  most: 2000,
  /**
   * A recorder's clock loses less than `drift` milliseconds in each. When it goes back by `setBack`, somebody has set it:
   * frames that are sent ahead of their turn are less apart.
   */
  recorderClock: { drift: 1 / 1000, setBack: 1000 },
};

/**
 * WebKitGTK takes the length of a frame from the parameters of its stream, and stands still where the next one begins
 * later. So they say this, and each frame lasts until the next. Cameras rarely send fewer frames than that.
 */
export const LONGEST_FRAME = 3000;

/**
 * On the timeline, a frame takes no more time than this. The picture of a slow camera stays until the next one comes all the
 * same, and when something moves and the camera sends more frames, the first of them is seen at once.
 */
export const LONGEST_TURN = 125;

/** A `most` with `frames` is longer by the time of so many frames. */
export const LIVE_EDGE = {
  /** A frame should come this long before its turn: it has to be decoded, and handed over two screen refreshes ahead. */
  margin: 45,
  /** A busy machine needs more, so the margin grows whenever the element runs dry. In its first second each one does. */
  widening: { step: 12, most: 90, from: 1000 },
  /** When every frame of so long a time came earlier than that, the network needs no such reserve. */
  memory: 1500,
  /** Each frame makes up for this part of what the reserve is too large or too small. More would overshoot. */
  gain: 1 / 4,
  /** A frame loses no more than this part of its time, so that catching up is hardly seen. */
  mostCut: 1 / 3,
  /** Nor does it gain more than this, so that a reserve grows unseen. */
  mostGrowth: 40,
  /** An element in arrears reports a reserve that it doesn't have. Counted so often, they stay below one frame. */
  arrearsWeight: 3,
  /** One that leaves so many frames unplayed for so long is not in arrears: its clock has stood still as well. */
  plenty: { frames: 3, time: 1000 },
  /** What comes beyond this, as after a stall of the network, is run through with the shortest frames. */
  mostReserve: { time: 350, frames: 1 },
  shortestFrame: 4,
  /** Beyond these, a jump is quicker. It is the last resort, since decoding begins anew at a key frame. */
  mostArrears: { time: 150, frames: 1 },
  mostBacklog: { time: 2500, frames: 4 },
};

export const RECORDED = {
  /**
   * When no player has had a picture for so long, the time goes back to the last one and waits for the next. A camera that
   * is broken, while others are not, is waited for no longer than this.
   */
  pictureWait: 2000,
  /** Often enough for a timeline to move evenly. */
  timeUpdateInterval: 250,
  /** A page that stands still for longer is asleep. One in the background has a turn every second. */
  longestStandstill: 2000,
  /** Frames asked for ahead of their time bridge a slow answer; more would be wasted at every seek. */
  ahead: 1000,
  /** One request travels while the recorder works on the other. */
  requestsPerPlayer: 2,
  /** The search of an older web service jumps over gaps by itself, so its time has to be read. */
  legacyTimeInterval: 500,
};

export const CLIPS = {
  /** How often the position in the clip is compared with the playback time. */
  checkInterval: 100,
  /** From about one frame off, the clip plays `nudge` faster or slower. */
  nudgeFrom: 50,
  nudge: 0.1,
  /** Further off, a seek is quicker. */
  seekFrom: 500,
  /** A stopped clip is drawn this long after its seek at the latest: not every browser tells of a still frame. */
  stillWait: 250,
  /** The next clip starts loading this long before its turn, so that the picture doesn't stop between two. */
  preload: 3000,
};
