/*
 * Finds updates of the web service, has them downloaded and installed, and tells how a download is
 * doing. `checkForUpdates` makes the `ServiceUpdate` objects that the other functions start from.
 * Both orders go through `order`, which only brings a confirmation; what follows is learned from
 * `getDownloadStatus` after a download, and from `waitForReturn` after an installation.
 */
import type { ServiceConfig } from '../admin/ServiceConfig';
import { ServiceUpdate, ServiceUpdateDownloadStatus } from '../admin/ServiceUpdate';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import { needed, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { RestartCallback } from '../service/restart';
import { VersionQuery } from '../service/version';
import { configCall } from './configCall';
import { waitForReturn } from './restart';

/**
 * An entry needs a version, since the later calls name the update by it. The other members may be
 * missing.
 */
const updateRecord = recordOf({
  version: needed(textOf),
  link: textOf,
  update_type: textOf,
  total_file_size: numberOf,
});

export function checkForUpdates(
  config: ServiceConfig,
  callback: Callback<[updates: ServiceUpdate[]]>,
  updatesFileUrl = '',
): void {
  const data = { action: 'updatecheck', updates_file: updatesFileUrl };
  // A reply without `update_info` gives an empty list and no failure.
  const read = (reply: Sent): [ServiceUpdate[]] => [
    readList(reply, 'update_info', updateRecord).map(({ version, link, update_type, total_file_size }) => {
      // The case counts: "recommended" gives false.
      const isRecommended = update_type === 'Recommended';
      return new ServiceUpdate(config.service, version, link, isRecommended, total_file_size);
    }),
  ];
  configCall(config, { path: urls.service, data }, callback, read);
}

/**
 * The callback hears that the download was ordered, not that it is finished.
 */
export function downloadUpdate(
  update: ServiceUpdate,
  callback: Callback,
  authToken: string | null,
  useGetRequest: boolean,
): void {
  order('downloadupdate', update, callback, authToken, useGetRequest);
}

export function getDownloadStatus(
  update: ServiceUpdate,
  callback: Callback<[status: ServiceUpdateDownloadStatus]>,
  authToken: string | null,
): void {
  const data = { auth: authToken, action: 'downloadupdatestatus', version: update.version };
  // The status carries the very update that was asked about, so a caller can go on from it to
  // `applyUpdate`.
  const read = (reply: Sent): [ServiceUpdateDownloadStatus] => [
    new ServiceUpdateDownloadStatus(
      numberOf(reply.status),
      numberOf(reply.current_file_size),
      numberOf(reply.total_file_size),
      update,
    ),
  ];
  callOwner(update.service, { path: urls.service, data }, callback, read);
}

export function applyUpdate(
  update: ServiceUpdate,
  callback: RestartCallback,
  authToken: string | null,
  useGetRequest: boolean,
): void {
  const { service } = update;
  // A refusal goes to the callback at once, with the status alone. After a success the web service
  // restarts, so the callback has to wait until `waitForReturn` is done and `renewVersion` has
  // asked for the new version.
  const onAnswer: Callback = (status) => {
    if (status.success && service) waitForReturn(service, renewVersion(callback));
    else callback(status);
  };
  order('update', update, onAnswer, authToken, useGetRequest);
}

/** Asks the web service to do something about an update. */
function order(
  action: string,
  { service, version }: ServiceUpdate,
  callback: Callback,
  auth: string | null,
  useGetRequest: boolean,
): void {
  // An update without a service passes this check and is left to `callOwner`. The refusal reaches
  // the callback before this function returns, and no request is made.
  if (service?.isXss() && !useGetRequest) {
    callback(new ResponseStatus(false, 'This call can not be performed via POST in XSS situations.'));
    return;
  }
  const method = useGetRequest ? 'GET' : 'POST';
  const request = { path: urls.service, method, data: { auth, action, version } } as const;
  callOwner(service, request, callback, readConfirmation);
}

/** The version is asked once, and an update has made another one of it before anybody hears of its success. */
const renewVersion =
  (callback: RestartCallback): RestartCallback =>
  (status, service, isBack) => {
    if (!service) {
      callback(status, service, isBack);
      return;
    }
    // The outcome of this question is ignored: if no version can be read, the old one stays, and
    // the callback still gets the status of the restart.
    new VersionQuery().ask(service, (_status, _text, version, available) => {
      if (version && available) service.setVersion(version, available);
      callback(status, service, isBack);
    });
  };
