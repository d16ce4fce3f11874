import { omit } from 'es-toolkit';
import type { DemoService } from '../../../demo/DemoService';
import { startNumberedDemo } from '../witness';
import type { Device } from './Device';
import { encryptBackup } from './encryptBackup';
import { type Login, OPERATOR } from './user';

/** What the user would miss: the web services, their recorders, every password, and the cameras of the live page. */
export type Configuration = {
  services: { slug: string; name: string }[];
  recorders: object[];
  liveView?: object;
};

export const NOTHING: Configuration = { services: [], recorders: [] };

type Documents = [
  { service?: Pick<Configuration, 'services'> },
  { servers?: { listedName?: string; listedSerial?: string }[] },
  { current?: object },
];

/** What the next start would find. */
export async function readConfiguration(device: Device): Promise<Configuration> {
  const [{ service }, { servers }, { current }] = await device.readDocuments<Documents>(
    'container',
    'servers',
    'panels',
  );
  return {
    services: service?.services ?? [],
    recorders: servers?.map((recorder) => omit(recorder, ['listedName', 'listedSerial'])) ?? [], // every list tells them anew
    ...(current && { liveView: current }),
  };
}

type Logins = { tessaly?: Login; recorder?: Login };

/** As they stand in stored documents and backups. */
const LOGIN_TYPES = { none: 0, explicit: 3 };
const NO_LOGIN: Login = { username: '', password: '' };

/** What a demo web service calls itself. A device that doesn't know it yet asks for it. */
const NAME = 'Harbour Logistics';

/** A demo web service with one recorder, and what a device stores that is set up for it. */
export class Site {
  private constructor(
    readonly demo: DemoService,
    readonly logins: Logins,
  ) {}

  static async start(logins: Logins): Promise<Site> {
    const demo = await startNumberedDemo({
      serviceLogin: logins.tessaly ? 'qdm' : 'none',
      recorders: [logins.recorder ? 'northGate' : 'warehouse'],
    });
    return new Site(demo, logins);
  }

  get address(): string {
    return new URL(this.demo.url).host;
  }

  /** Its key in a backup. */
  get slug(): string {
    return `site${new URL(this.demo.url).port}`;
  }

  /** As the form leaves it. */
  asAdded(slug: string, name = NAME): Configuration {
    const { tessaly, recorder } = this.logins;
    const service = {
      slug,
      url: this.address,
      name,
      protocol: '',
      auth: { enabled: Boolean(tessaly), ...(tessaly ?? NO_LOGIN) },
      serverDefaults: {
        useCredentials: Boolean(recorder),
        ...(recorder ?? NO_LOGIN),
        enableAllServers: false,
      },
    };
    const entry = recorder
      ? { serverKey: `${slug}/1/`, loginType: LOGIN_TYPES.explicit, credentials: recorder }
      : { serverKey: `${slug}/12/`, loginType: LOGIN_TYPES.none };
    return { services: [service], recorders: [{ ...entry, enabled: true }] };
  }

  /** With the cameras of its recorder on the live page, as that fills itself. */
  asUsed(slug = this.slug, name = NAME): Configuration {
    const serverKey = `${slug}/${this.logins.recorder ? 1 : 12}/`;
    const items = ['771', 1027].map((item, index) => ({ index, serverKey, item, type: 1 }));
    return { ...this.asAdded(slug, name), liveView: { name: '2x2', size: 4, items } };
  }

  /** A file that holds `asUsed`, encrypted with the operator's password. */
  toBackup(): string {
    const { services, recorders, liveView } = this.asUsed();
    const backup = {
      container: { service: { services } },
      servers: { servers: recorders },
      panels: { current: liveView },
    };
    return encryptBackup(backup, OPERATOR.password);
  }
}
