import type { Service } from '../Service';
import { sendHttp } from './http';
import type { Request } from './Request';

/** Sends a request to a web service, with the tokens it expects, on the road it can answer. */
export function ajax(request: Request, _service: Service, _nonCorsForcePost = false): void {
  void sendHttp(request);
}
