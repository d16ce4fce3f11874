import { formatString } from '@brinmoor/localization/formatString';
import { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import type { Server } from '../../api-v2/Server';
import { Camera } from '../../api-v2/video/Camera';
import { publish, subscribe } from '../core/bus';
import { type ContainerConfig, elementOf } from '../core/elements';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { mode } from '../core/types';
import { showAlert } from '../kit/modal/showAlert';
import { findServerFromId, getSystem } from '../state/queries';
import { state } from '../state/state';
import { type Access, accessTo } from './access';
import { followDevices } from './followDevices';
import { PageStack, type Wanted } from './PageStack';
import { scripts } from './scripts';
import { settleFocus } from './settleFocus';

/** The list of systems, which also takes the place of a page whose system has been logged out. */
export const START_PAGE = 'pageSystems';

/** The pages of a single system, and what each takes. */
const accessFor: Record<string, keyof Access> = {
  pageSystemInformation: 'canConfigure',
  pageSystem: 'canConfigure',
  pageSystemAddIpCameras: 'canConfigure',
  pageSystemCameraSettings: 'canConfigure',
  pageSystemDeviceSettings: 'canConfigure',
  pageUsers: 'canManageUsers',
};

/** Shows one administration page at a time, in configuration mode alone. That mode begins with the list of systems. */
export class SystemsPanel {
  readonly #container: HTMLElement;
  readonly #stack: PageStack;
  /** Who was logged in to a system, by its id, when a page of it was opened last. */
  readonly #users = new Map<string, string>();
  /** The page whose system is away, and what had the focus there. It comes back with that, unless the user opens another one. */
  #waiting: { readonly page: Wanted; readonly focused: Element | null } | undefined;

  constructor({ container }: ContainerConfig) {
    this.#container = elementOf(container);
    this.#container.classList.add('hide');
    // The fields of a form must never come into the page's address, whatever its script has left to the browser.
    this.#container.addEventListener('submit', (event) => event.preventDefault());
    this.#container.addEventListener('contextmenu', (event) => {
      // The browser's own menu has nothing to offer there, but for what can be typed into.
      const isTypedInto = event.target instanceof Element && event.target.closest('input, textarea');
      if (!isTypedInto) event.preventDefault();
    });
    this.#stack = new PageStack({
      place: this.#container.querySelector<HTMLElement>('#configPage') ?? this.#container,
      className: 'pageContainer',
      scripts,
      onLoaded: ({ name, container, systemId, parameters }) =>
        publish('configPageLoaded', name, container, systemId, parameters),
    });
    subscribe('loadConfigPage', (name, systemId, parameters) => this.#open({ name, systemId, parameters }));
    subscribe('modeChange', () => this.#followMode());
    subscribe('serverLoggedOut', (system) => this.#endPagesOf([system]));
    subscribe('serverLoaded', (id) => this.#followLogin(id));
    subscribe('serverListRenewed', (gone) => this.#awaitReturn(gone));
    subscribe('serverCamerasLoaded', ({ server, cameras }) => this.#followCameras(server, cameras));
    subscribe('serverCamerasUpdated', (server, cameras) => this.#followCameras(server, cameras));
    subscribe('deviceListRetrieved', (devices, server) => this.#followDevices(server, devices));
    subscribe('configPageLoaded', (name) =>
      tellOutside(({ Actions }) => Actions.ApplicationActions.configPageLoaded(name)),
    );
    followDevices();
    this.#followMode();
  }

  #followMode(): void {
    const isVisible = state.modes.main === mode.configuration;
    if (isVisible === !this.#container.classList.contains('hide')) return;
    this.#container.classList.toggle('hide', !isVisible);
    if (isVisible) publish('loadConfigPage', START_PAGE);
    this.#stack.setVisible(isVisible); // the page of before asks for nothing any more
  }

  #endPagesOf(systems: readonly SystemRecord[]): void {
    const isConcerned = ({ systemId }: Wanted) => systems.some(({ server }) => server.id === systemId);
    if (this.#stack.endAll(isConcerned)) publish('loadConfigPage', START_PAGE);
  }

  /** The web service may list them again in a moment, as after its restart. Nothing that was typed there ends with that. */
  #awaitReturn(gone: readonly SystemRecord[]): void {
    const { wanted: page } = this.#stack;
    const system = gone.find(({ server }) => server.id === page?.systemId);
    if (!page || !system || state.modes.main !== mode.configuration) return;
    this.#waiting = { page, focused: document.activeElement };
    this.#stack.pause(tellOfAbsence(system));
    publish('configPageLoaded', '');
  }

  /** What one user has typed, and may see, is nobody else's. Whoever comes back with a new session finds it again. */
  #followLogin(id: string): void {
    const system = getSystem(id);
    if (!system?.loaded) return;
    const user = this.#users.get(id);
    if (user !== undefined && user !== system.server.username) this.#endPagesOf([system]);
    else if (this.#waiting?.page.systemId === id) {
      const { page, focused } = this.#waiting;
      this.#open(page);
      if (this.#container.contains(focused)) settleFocus(this.#container, focused);
    }
  }

  /**
   * The page of a camera is left when its system has it no more, or doesn't use it. What was typed waits there, since the camera
   * may come back, as when its device is switched off and on.
   */
  #followCameras({ id }: Server, cameras: readonly Camera[]): void {
    if (!getSystem(id)) return; // it is away, with all that it has
    const used = new Set(cameras.filter(({ disabled }) => !disabled));
    const { systemId, parameters = [] } = this.#stack.wanted ?? {};
    const isGone = parameters.some((item) => item instanceof Camera && !used.has(item));
    if (systemId === id && isGone) this.#leaveCamera(id);
  }

  /** What was typed about a device and its cameras ends with it. */
  #followDevices({ id }: Server, devices: readonly DeviceConfig[]): void {
    const ids = new Set(devices.map((device) => device.id));
    const isGone = ({ systemId, parameters = [] }: Wanted) =>
      systemId === id && parameters.some((item) => item instanceof DeviceConfig && !ids.has(item.id));
    if (this.#stack.endAll(isGone)) this.#leaveCamera(id);
  }

  #leaveCamera(systemId: string): void {
    if (state.modes.main !== mode.configuration) return;
    publish('loadConfigPage', 'pageSystemAddIpCameras', systemId);
    const text = _('This camera has been deleted or disabled.');
    showAlert(text, undefined, () => settleFocus(this.#container));
  }

  #open(wanted: Wanted): void {
    if (state.modes.main !== mode.configuration) return;
    this.#waiting = undefined;
    if (isGranted(wanted)) {
      const { id, username } = findServerFromId(wanted.systemId ?? '') ?? {};
      if (id !== undefined) this.#users.set(id, username ?? '');
      void this.#stack.open(wanted);
      return;
    }
    const system = getSystem(wanted.systemId ?? '');
    const isAway = system?.loaded === false; // its log-in is lost, and a new one may be on its way
    if (isAway) this.#waiting = { page: wanted, focused: document.activeElement };
    this.#stack.refuse(
      wanted,
      isAway ? tellOfAbsence(system) : _('You do not have permission to open this page.'),
    );
    publish('configPageLoaded', '');
  }
}

const tellOfAbsence = ({ server }: SystemRecord): string =>
  formatString(_('You cannot access {0} right now.'), [server.name]);

function isGranted({ name, systemId }: Wanted): boolean {
  if (systemId === undefined) return true;
  const server = findServerFromId(systemId);
  const needed = accessFor[name];
  return server !== undefined && needed !== undefined && accessTo(server)[needed];
}
