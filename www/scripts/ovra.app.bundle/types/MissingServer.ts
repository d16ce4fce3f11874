import * as KZWEB2 from '../../api-v2';

/** Stands for a recorder in use that its web service lists no more, as after it has died. */
export class MissingServer extends KZWEB2.Server {
  readonly isMissing = true;
}
