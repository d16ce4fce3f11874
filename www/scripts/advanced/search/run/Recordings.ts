import { getMetadata } from '../../../api-v2/metadata/getMetadata';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { Metadata } from '../../../api-v2/video/Metadata';
import { publish } from '../../core/bus';
import type { Searched } from '../../core/records';
import { isListed } from '../../items/isListed';
import { state } from '../../state/state';
import { RecordingSession } from '../RecordingSession';
import { stretchesOf } from '../stretches';
import { listCameraPanels } from './panels';

/** Milliseconds by which a still may lie beside what was recorded. */
const TOLERANCE = 1000;

/** Asks what was recorded, and keeps the last answer open, so that its single frames can be shown. */
export class Recordings {
  #asked: RecordingSession<Metadata> | undefined;
  #known: { readonly session: RecordingSession<Metadata>; readonly metadata: Metadata } | undefined;

  /** Whether single frames can be had of the search that is in effect. */
  get isOpen(): boolean {
    return this.#known !== undefined;
  }

  /** Asks in place of any question that is still open. */
  ask(
    { server, cameras, audioInputs, start, end }: Omit<Searched, 'metadata'>,
    onAnswer: (status: ResponseStatus, metadata?: Metadata) => void,
  ): void {
    this.withdraw();
    const session = new RecordingSession<Metadata>(
      server,
      [...cameras, ...audioInputs],
      (callback, inputs) => getMetadata(callback, inputs, start, end),
      (status, metadata) => {
        this.#asked = undefined;
        if (status.success) this.close();
        if (metadata) this.#known = { session, metadata };
        onAnswer(status, metadata ?? (status.success ? new Metadata([], [], start, end) : undefined));
      },
    );
    this.#asked = session;
  }

  /** Nobody waits for the answer any more. */
  withdraw(): void {
    void this.#asked?.end();
    this.#asked = undefined;
  }

  close(): void {
    if (!this.#known) return;
    void this.#known.session.end();
    this.#known.metadata.sessionId = ''; // others may still hold it
    this.#known = undefined;
  }

  keep(onLost: () => void): void {
    this.#known?.session.keep(onLost);
  }

  /** Shows in every panel the frame of a time, while the search itself stays where it is. */
  showStills(time: Date): void {
    const { searched } = state;
    if (!searched?.metadata.sessionId) return;
    const { metadata } = searched;
    const stretches = stretchesOf(metadata);
    for (const { panel, camera } of listCameraPanels()) {
      if (isListed(camera) && stretches.isRecorded(camera, time, TOLERANCE)) {
        publish('displayMetadataFrame', panel, metadata, new Date(time));
      } else publish('displayNoVideo', panel);
    }
  }
}
