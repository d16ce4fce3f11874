import { html } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import type { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import type { Order } from '../../kit/table/Column';
import { Table } from '../../kit/table/Table';
import { addressText } from './address';

/** A device, or the new one that the form is about. */
type Row = { readonly device?: DeviceConfig };

type DeviceListConfig = {
  region: HTMLElement;
  /** The new device has a row as well, but no record. */
  onChoose: (device: DeviceConfig | undefined) => void;
  onSwitch: (device: DeviceConfig, isEnabled: boolean) => void;
};

const NEW = 'new';

const BY_TYPE: Order = [
  ['type', 'ascending'],
  ['address', 'ascending'],
];

const keyOf = ({ device }: Row): string => (device ? `${device.id}` : NEW);

/** The devices from which a system has its cameras over the network. */
export class DeviceList {
  readonly #table: Table<Row>;
  readonly #onSwitch: DeviceListConfig['onSwitch'];
  #devices: readonly DeviceConfig[] = [];
  #hasNew = false;
  /** What the boxes say of the devices that are just being switched, by their ids. */
  readonly #switching = new Map<number, boolean>();

  constructor({ region, onChoose, onSwitch }: DeviceListConfig) {
    this.#onSwitch = onSwitch;
    this.#table = new Table<Row>(partOf(region, 'table', HTMLTableElement), {
      keyOf,
      columns: [
        { name: 'tick', title: _('On'), sortValue: rankOf, cell: (row) => this.#drawBox(row) },
        { name: 'address', title: _('Address'), text: addressOf, cell: drawAddress },
        { name: 'type', title: _('Type'), text: ({ device }) => device?.type ?? '' },
        { name: 'model', title: _('Model'), text: ({ device }) => device?.model ?? '' },
        { name: 'macAddress', title: _('MAC Address'), text: ({ device }) => device?.macAddress ?? '' },
        { name: 'firmware', title: _('Firmware'), text: ({ device }) => device?.firmware ?? '' },
        { name: 'status', title: _('Status'), text: (row) => statusOf(row).text, cell: drawStatus },
      ],
      order: BY_TYPE,
      decorate: (element, { device }) => {
        const id = device ? `${device.id}` : '';
        if (element.dataset.deviceId !== id) element.dataset.deviceId = id;
        if (!device && !element.classList.contains('newRow')) element.classList.add('newRow');
      },
      onChoose: ({ device }) => onChoose(device),
    });
  }

  get devices(): readonly DeviceConfig[] {
    return this.#devices;
  }

  /** What is built into the system has no address, and pages of its own. */
  show(devices: readonly DeviceConfig[]): void {
    this.#devices = devices.filter(({ hostName }) => hostName);
    this.#draw();
  }

  select(id: number | undefined): void {
    this.#table.select(id === undefined ? undefined : `${id}`);
  }

  /** The row of a new device comes first, where it is in sight. */
  showNew(): void {
    this.#hasNew = true;
    this.#table.sort([['tick', 'ascending']]);
    this.#draw();
    this.#table.select(NEW);
    this.#table.element.querySelector('.newRow')?.scrollIntoView({ block: 'nearest' });
  }

  hideNew(): void {
    if (!this.#hasNew) return;
    this.#hasNew = false;
    this.#table.sort(BY_TYPE);
    this.#draw();
  }

  get isAnySwitching(): boolean {
    return this.#switching.size > 0;
  }

  isSwitching(device: DeviceConfig): boolean {
    return this.#switching.has(device.id);
  }

  /** @param isEnabled what the system has been told, until it has answered */
  setSwitching({ id }: DeviceConfig, isEnabled?: boolean): void {
    if (isEnabled === undefined) this.#switching.delete(id);
    else this.#switching.set(id, isEnabled);
    this.#draw();
  }

  #draw(): void {
    const rows: Row[] = this.#devices.map((device) => ({ device }));
    this.#table.setRows(this.#hasNew ? [...rows, {}] : rows);
  }

  #drawBox({ device }: Row) {
    if (!device) return html`<input type="checkbox" disabled aria-label=${_('On')} />`;
    const onClick = (event: Event) => this.isSwitching(device) && event.preventDefault();
    const onChange = ({ currentTarget }: Event) =>
      currentTarget instanceof HTMLInputElement && this.#onSwitch(device, currentTarget.checked);
    return html`
      <label>
        <input
          type="checkbox"
          aria-label=${addressText(device)}
          .checked=${live(this.#switching.get(device.id) ?? device.enabled)}
          @click=${onClick}
          @change=${onChange}
        />
      </label>
    `;
  }
}

const addressOf = ({ device }: Row): string => (device ? addressText(device) : '');

/** It may be cut off, and has a tool tip with the whole of it. */
const drawAddress = (row: Row) => html`<span title=${addressOf(row)}>${addressOf(row)}</span>`;

const rankOf = ({ device }: Row): number => (device ? 1 + Number(device.enabled) : 0);

function statusOf({ device }: Row): { is?: string; text: string } {
  if (!device) return { text: _('Creating new camera.') };
  if (!device.enabled) return { is: 'notconnected', text: _('Not Connected') };
  return device.connectionStatus
    ? { is: 'connected', text: _('Connected') }
    : { is: 'connecting', text: _('Connecting') };
}

function drawStatus(row: Row) {
  const { is, text } = statusOf(row);
  return is ? html`<span class=${`connectionStatus ${is}`}>${text}</span>` : text;
}
