import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, confirmed, requireCallback } from '../request/call';
import type { Parameters } from '../request/Request';
import type { Sent } from '../request/reading';
import type { Camera } from '../video';

export function setName(camera: Camera, callback: Callback<[Camera]>, name: string): void {
  requireCallback(callback);
  if (!name) {
    callback(new ResponseStatus(false, 'New name required'));
    return;
  }
  postSettings(camera, { name }, callback, ({ xssPost }): [Camera] => {
    if (!xssPost) camera.name = name;
    return [camera];
  });
}

export function overrideRVW(camera: Camera, callback: Callback<[Camera]>, password: string): void {
  requireCallback(callback);
  if (!password) {
    callback(new ResponseStatus(false, 'Password required'));
    return;
  }
  postSettings(camera, { rvwPassword: password }, callback, (): [Camera] => {
    camera.isRVWOverride = true; // also after a form post, whose outcome nobody will ever tell
    return [camera];
  });
}

/** Changes settings of a camera. They never go as a script, which would put a password into an address. */
export function postSettings<Results extends readonly unknown[] | []>(
  { server, id }: Camera,
  settings: Parameters,
  callback: Callback<Results>,
  read: (reply: Sent) => Results,
): void {
  const data = { s: server.sessionId, camera: id, ...settings };
  const request = { path: urls.camera, method: 'POST', data } as const;
  call(server.service, request, callback, confirmed(read), { allowsFormPost: true });
}
