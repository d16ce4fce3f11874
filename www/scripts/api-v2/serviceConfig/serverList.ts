import type { ServiceServerConfiguration } from '../admin/ServerConnection';
import type { ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, readConfirmation } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { XSSPost } from '../request/formPost';
import { encodeParameters } from '../request/Request';
import { readList, readText } from '../request/reading';
import type { Service } from '../Service';
import { configCall, configChange } from './configCall';
import { getServers, readServer, serverRecord } from './servers';

const path = urls.serviceConfigServersWfx;

type ImportCallback = Callback<[restart: boolean | undefined, servers: ServiceServerConfiguration[]]>;

export function importWfx(
  config: ServiceConfig,
  callback: ImportCallback | undefined,
  wfxData: string | HTMLInputElement,
  dataIsUrl: boolean,
): void {
  if (typeof wfxData !== 'string') {
    void importFile(config, callback, wfxData);
    return;
  }
  const data = dataIsUrl ? { url: wfxData } : { ini: wfxData };
  configChange(config, { path, method: 'POST', data }, callback, (reply) => [
    readList(reply, 'servers', serverRecord).map(readServer),
  ]);
}

/** Uploads the file that the user has chosen in a field, and then asks what has become of the connections. */
async function importFile(
  config: ServiceConfig,
  callback: ImportCallback | undefined,
  field: HTMLInputElement,
): Promise<void> {
  const { service, authToken } = config;
  const askForServers = () => {
    if (!callback) return;
    getServers(config, (status, servers) =>
      status.success ? callback(status, true, servers) : callback(status),
    );
  };
  if (await needsForm(service)) {
    XSSPost(service.url() + path, { auth: authToken, ini: field }, false, askForServers);
    return;
  }
  const fields = new FormData();
  fields.append('auth', authToken ?? '');
  fields.append('ini', field.files?.[0] ?? field.value);
  const form = new Response(fields);
  const headers = { 'Content-Type': form.headers.get('Content-Type') ?? '' }; // says where a field ends
  try {
    const request = { path, method: 'POST', headers, body: await form.blob() } as const;
    const report = (status: ResponseStatus) => (status.success ? askForServers() : callback?.(status));
    configCall(config, request, report, readConfirmation);
  } catch {
    callback?.(new ResponseStatus(false, GENERAL_ERROR)); // the file has gone or changed since it was chosen
  }
}

/** Whether no request of a script can carry a file there: it is an old web service on another site. */
async function needsForm(service: Service): Promise<boolean> {
  if (!service.isXss()) return false;
  await new Promise<void>((resolve) => service.version(() => resolve()));
  return service.knownVersion !== undefined && !service.supportsCors();
}

/** Hands over the text of a server-list file, or has the browser save it. */
export function exportWfx(
  config: ServiceConfig,
  callback: Callback<[text: string]>,
  downloadName: string | undefined,
): void {
  if (downloadName === undefined) {
    configCall(config, { path }, callback, (reply) => [readText(reply, 'ini')]);
    return;
  }
  const query = encodeParameters({ auth: config.authToken, filename: downloadName });
  location.assign(`${config.service.url()}${path}?${query}`); // the page stays, since the reply is a file to save
  callback(new ResponseStatus(true));
}
