import { getMetadata } from '../../../api-v2/metadata/getMetadata';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Server } from '../../../api-v2/Server';
import type { RecordedInput } from '../../../api-v2/server/inputs';
import type { Metadata } from '../../../api-v2/video/Metadata';
import { publish } from '../../core/bus';
import { state } from '../../state/state';
import { RecordingSession } from '../RecordingSession';
import { stretchesOf } from '../stretches';
import { listCameraPanels } from './panels';
import type { Range } from './ranges';

/** Milliseconds by which a still may lie beside what was recorded. */
const TOLERANCE = 1000;

type Stage =
  | { readonly is: 'none' | 'failed' }
  | { readonly is: 'asked'; readonly session: RecordingSession<Metadata> }
  | { readonly is: 'known'; readonly session: RecordingSession<Metadata>; readonly metadata: Metadata };

/** Knows what was recorded in a range, and has its single frames shown. */
export class Recordings {
  #stage: Stage = { is: 'none' };

  get stage(): Stage['is'] {
    return this.#stage.is;
  }

  /** Asks about another range, or about other inputs. */
  ask(
    server: Server,
    inputs: readonly RecordedInput[],
    { start, end }: Range,
    onAnswer: (status: ResponseStatus, metadata?: Metadata) => void,
  ): void {
    this.end();
    const { searchClock } = state;
    const session = new RecordingSession<Metadata>(
      server,
      (callback) => getMetadata(callback, inputs, searchClock.instantOf(start), searchClock.instantOf(end)),
      (status, metadata) => {
        this.#stage = metadata ? { is: 'known', session, metadata } : { is: 'failed' };
        onAnswer(status, metadata);
      },
    );
    this.#stage = { is: 'asked', session };
  }

  end(): void {
    if ('session' in this.#stage) void this.#stage.session.end();
    if (this.#stage.is === 'known') this.#stage.metadata.sessionId = ''; // others may still hold it
    this.#stage = { is: 'none' };
  }

  keep(): void {
    if (this.#stage.is === 'known') this.#stage.metadata.notifyUse();
  }

  /** Shows in every panel the frame of a time, while the search itself stays where it is. */
  showStills(time: Date): void {
    if (this.#stage.is !== 'known' || !this.#stage.metadata.sessionId) return;
    const { metadata } = this.#stage;
    const stretches = stretchesOf(metadata);
    const instant = state.searchClock.instantOf(time);
    for (const { panel, camera } of listCameraPanels()) {
      if (stretches.isRecorded(camera, instant, TOLERANCE)) {
        publish('displayMetadataFrame', panel, metadata, new Date(time));
      } else publish('displayNoVideo', panel);
    }
  }
}
