import { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import type { DeviceTypeInfo } from '../../../api-v2/admin/DeviceTypeInfo';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { askYesOrNo } from '../../kit/modal/askYesOrNo';
import { showAlert } from '../../kit/modal/showAlert';
import { completeDevice } from '../../systems/completeDevice';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import { readCamerasAgain } from '../../systems/systemLists';
import type { ConfigPage } from '../ConfigPage';
import { FollowedList } from '../FollowedList';
import { FormEdit, type Step } from '../FormEdit';
import { nameSystem } from '../nameSystem';
import { Order } from '../Order';
import {
  describeFailure,
  describeFailures,
  describeSource,
  describeUnread,
  type Failure,
  outcomeOf,
} from '../outcome';
import { setDisabled } from '../setDisabled';
import { settleFocus } from '../settleFocus';
import { isSameAccess, isTaken } from './address';
import { DeviceFields } from './DeviceFields';
import { DeviceList } from './DeviceList';
import { describeDevice } from './describeDevice';

/** What the form is about, and the last order about that. Without an answer, it may have been carried out. */
type Subject =
  | { readonly is: 'nothing' }
  | { readonly is: 'newDevice'; readonly order?: Order<Ordered> }
  | { readonly is: 'device'; readonly device: DeviceConfig; readonly order?: Order<Ordered> };

type Ordered = {
  /** Nothing stands for a deletion. */
  readonly device?: DeviceConfig;
  /** Those that were listed already when a new one was ordered. */
  readonly besides?: readonly DeviceConfig[];
};

const NOTHING: Subject = { is: 'nothing' };

const copyOf = (device: DeviceConfig, changes: Partial<DeviceConfig>): DeviceConfig =>
  Object.assign(new DeviceConfig(), device, changes);

/** Lists the devices from which a system has its cameras over the network, and adds, changes and deletes them. */
export class DevicesPage {
  readonly #page: ConfigPage;
  readonly #list: DeviceList;
  readonly #fields: DeviceFields;
  readonly #edit: FormEdit;
  readonly #followed: FollowedList<DeviceConfig>;
  readonly #buttons: Record<'new' | 'delete' | 'apply' | 'cancel', HTMLButtonElement>;
  readonly #title: HTMLElement;
  #types: readonly DeviceTypeInfo[] = [];
  #subject = NOTHING;
  /** Another one each time that the form is filled anew: an answer touches only the form that has asked. */
  #filling = Symbol('filling');
  /** The devices that could not be switched: the user hears of them together, once no other one is being switched. */
  #unswitched: Failure[] = [];

  constructor(page: ConfigPage) {
    this.#page = page;
    const { container } = page;
    const region = partOf(container, '.cameraList');
    const form = partOf(container, '.cameraInfo', HTMLFormElement);
    const button = (name: string, onClick?: () => void) => {
      const element = partOf(container, `button.${name}`, HTMLButtonElement);
      if (onClick) element.addEventListener('click', onClick);
      return element;
    };
    this.#buttons = {
      new: button('new', () => this.#leave(() => this.#openNew())),
      delete: button('delete', () => this.#askToDelete()),
      apply: button('apply'), // it submits the form, and so does the Enter key
      cancel: button('cancel', () => this.#open(NOTHING)),
    };
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      if (!this.#buttons.apply.disabled) this.#apply();
    });
    this.#title = partOf(form, '.deviceName');
    nameSystem(page);

    this.#fields = new DeviceFields({
      page,
      form,
      onInput: () => this.#draw(),
      onType: (name) => this.#openNew(name),
    });
    this.#list = new DeviceList({
      region,
      onChoose: (device) => this.#leaveFor(device),
      onSwitch: (device, isEnabled) => void page.finish(() => this.#switch(device, isEnabled)),
    });
    this.#edit = new FormEdit({
      page,
      subject: () =>
        this.#subject.is === 'device' ? describeDevice(this.#subject.device) : _('New IP Camera'),
      locked: [region, form],
    });

    page.whileShown(() => this.#readTypes());
    this.#followed = new FollowedList<DeviceConfig>(page, new SubscriptionManager(page.ending), {
      topic: pubSubTopic.devices,
      // That of cameras has ids of its own, which say nothing of devices.
      hints: [pubSubTopic.deviceConnection],
      read: (server, callback) => server.configuration.getDevicesConfiguration(callback),
      pick: (listed: readonly DeviceConfig[]) => this.#complete(listed),
      keyOf: ({ id }) => (id ? `${id}` : ''),
      factsOf: ({ hostName, port, username, enabled }) => [hostName, port, username, enabled],
      isOrdered: isSameAccess,
      show: (devices) => this.#show(devices),
      onFailure: (until) => showAlert(_('The IP cameras could not be loaded.'), undefined, undefined, until),
    });
    this.#draw();
  }

  /** Live changes tell less than an answer does, so a device that is new among them has to be read. */
  #complete(listed: readonly DeviceConfig[]): readonly DeviceConfig[] | undefined {
    const known = new Map(this.#followed.items.map((device) => [device.id, device]));
    if (listed.some(({ id }) => !known.has(id))) return undefined;
    return listed.map((device) => completeDevice(device, known.get(device.id)));
  }

  #show(devices: readonly DeviceConfig[]): void {
    this.#list.show(devices);
    this.#followSubject();
  }

  /** A device as the system has it now. */
  #find(device: DeviceConfig | undefined): DeviceConfig | undefined {
    return this.#list.devices.find(({ id }) => id === device?.id);
  }

  /** An edit stays, whatever the system tells of its device. */
  #followSubject(): void {
    if (this.#edit.state === 'sending') return;
    this.#followOrder();
    if (this.#subject.is !== 'device') return;
    const device = this.#find(this.#subject.device);
    if (device) {
      this.#subject = { ...this.#subject, device };
      this.#fields.follow(device);
      this.#draw();
    } else {
      const { order } = this.#subject;
      const isDeletedHere = order && order.state !== 'refused' && !order.sent.device;
      this.#open(NOTHING);
      settleFocus(this.#page.container); // the alert gives it back to where it was
      if (!isDeletedHere) showAlert(_('This IP camera no longer exists.'));
    }
  }

  /** A new device that the system has got is changed from then on. */
  #followOrder(): void {
    const order = this.#subject.is === 'newDevice' ? this.#subject.order : undefined;
    if (!order || order.state === 'refused') return;
    const { device: ordered, besides = [] } = order.sent;
    const isNew = ({ id }: DeviceConfig) => besides.every((device) => device.id !== id);
    const device = this.#list.devices.find(
      (listed) => ordered && isNew(listed) && isSameAccess(listed, ordered),
    );
    if (!device) return;
    this.#subject = { is: 'device', device };
    this.#list.hideNew();
    this.#list.select(device.id);
    this.#fields.setListed(device);
  }

  #readTypes(onRead?: () => void): void {
    this.#page.system?.server.configuration.getDeviceTypes((status, types = []) => {
      if (!this.#page.isShown) return;
      if (status.success) this.#types = types;
      if (this.#types.length > 0) onRead?.();
      else if (onRead) showAlert(_('The types of IP cameras could not be loaded.'));
    });
  }

  /** Fills the form anew, and drops what was typed. */
  #open(subject: Subject): void {
    this.#filling = Symbol('filling');
    this.#subject = subject;
    if (subject.is !== 'newDevice') this.#list.hideNew();
    if (subject.is === 'device') this.#fields.showStored(subject.device);
    else if (subject.is === 'nothing') this.#fields.clear();
    this.#list.select(subject.is === 'device' ? subject.device.id : undefined);
    this.#draw();
  }

  /** A click beside the form of a new device only gives that one up. */
  #leaveFor(device: DeviceConfig | undefined): void {
    const isGivenUp = this.#subject.is === 'newDevice';
    this.#leave(() => {
      const wanted = isGivenUp ? undefined : this.#find(device);
      this.#open(wanted ? { is: 'device', device: wanted } : NOTHING);
    });
  }

  /** @param open puts something else into the form */
  #leave(open: () => void): void {
    if (this.#fields.isEdited) this.#ask(_('You have unsaved changes. Continue?'), open);
    else open();
  }

  #openNew(typeName?: string): void {
    const type = this.#types.find(({ name }) => name === typeName) ?? this.#types[0];
    if (!type) {
      this.#open(NOTHING);
      const filling = this.#filling;
      this.#readTypes(() => void (filling === this.#filling && this.#openNew()));
      return;
    }
    this.#open({ is: 'newDevice' });
    this.#list.showNew();
    this.#fields.showNew(this.#types, type);
    this.#draw();
  }

  /** @param isAgreed whether the user wants the device at a place that another one has */
  #apply(isAgreed = false): void {
    const subject = this.#subject;
    if (subject.is === 'nothing') return; // its device was deleted while the user was asked
    if (subject.is === 'newDevice' && !subject.order) {
      this.#add();
      return;
    }
    const findOther = () =>
      this.#subject.is === 'device' && !isAgreed ? this.#findMistaken(this.#subject.device) : undefined;
    const known = findOther();
    if (known) {
      this.#askToShare(known); // the user may go on while the list is read
      return;
    }
    const filling = this.#filling;
    void this.#edit.merge({
      read: async () => {
        if (subject.is === 'newDevice') await subject.order?.untilStored();
        return this.#followed.readAgain(subject.is === 'device' ? subject.device : undefined);
      },
      failureText: _('Error in saving device.'),
      unreadText: _('The IP cameras could not be loaded.'),
      onMerged: () => {
        this.#draw();
        if (filling !== this.#filling) return; // and the user has been told why
        const other = findOther();
        if (other && this.#page.isSeen) this.#askToShare(other);
        else if (other) this.#tellOfTaken();
        else if (this.#subject.is === 'device') this.#update(this.#subject.device);
        else this.#add();
      },
    });
  }

  #add(): void {
    const { server } = this.#page.system ?? {};
    const { access, password, type } = this.#fields;
    const besides = this.#list.devices;
    if (isTaken(access, besides)) {
      showAlert(_('Please specify a unique address or hostname.'), _('Error'));
    } else if (server) {
      const device = copyOf(new DeviceConfig(), { ...access, type, server, enabled: true });
      const order = new Order<Ordered>({ device, besides });
      this.#save(order, {
        send: (callback) => server.configuration.addDevice(callback, device, password),
        failureText: _('Error in saving device.'),
      });
    }
  }

  /** Another device at the place to which one would be moved. The cameras of one would pass for those of the other. */
  #findMistaken(moved: DeviceConfig): DeviceConfig | undefined {
    const { access } = this.#fields;
    if (isSameAccess(access, moved)) return undefined;
    return this.#list.devices.find((other) => other.id !== moved.id && isSameAccess(other, access));
  }

  #askToShare(other: DeviceConfig): void {
    const text = _('Another device already has this address. Continue?');
    this.#ask(`${describeDevice(other)}\n\n${text}`, () => this.#apply(true));
  }

  /** Nobody would see the question any more. */
  #tellOfTaken(): void {
    const reason = _('Please specify a unique address or hostname.');
    showAlert([this.#edit.source, _('Error in saving device.'), reason].join('\n'));
  }

  #update(before: DeviceConfig): void {
    const { access, password } = this.#fields;
    const device = copyOf(before, access);
    this.#save(new Order<Ordered>({ device }), {
      before,
      send: (callback) => device.updateDevice(callback, password),
      failureText: _('Error in saving device.'),
    });
  }

  #askToDelete(): void {
    if (this.#subject.is !== 'device') return;
    const { device: asked } = this.#subject;
    const text = [
      _('This will permanently delete this IP Camera. '),
      _('Video previously recorded for this camera will no longer be searchable. Continue?'),
    ];
    const onConfirm = () => {
      const before = this.#find(asked);
      if (!before) return; // somebody else was faster
      this.#save(new Order<Ordered>({}), {
        before,
        send: (callback) => before.deleteDevice(callback),
        failureText: _('Error in deleting device.'),
      });
    };
    this.#ask(`${describeDevice(asked)}\n\n${text.join('')}`, onConfirm);
  }

  #ask(question: string, onConfirm: () => void): void {
    askYesOrNo(question, onConfirm, this.#page.showing);
  }

  #save(order: Order<Ordered>, { before, ...step }: Omit<Step, 'order'> & { before?: DeviceConfig }): void {
    const filling = this.#filling;
    if (this.#subject.is !== 'nothing') this.#subject = { ...this.#subject, order };
    this.#followed.expect(order, { replaces: before, becomes: order.sent.device });
    this.#edit.save({
      ...step,
      order,
      onConfirmed: () => {
        if (filling === this.#filling) this.#open(NOTHING);
        this.#readAgain(order);
      },
      readAgain: () => this.#followed.readAgain(),
    });
  }

  /** Leaves the form alone, also when it is about the same device. */
  async #switch(device: DeviceConfig, isEnabled: boolean): Promise<void> {
    this.#list.setSwitching(device, isEnabled);
    this.#draw();
    const reason = await this.#sendSwitched(device, isEnabled);
    if (this.#page.ending.aborted) return;
    this.#list.setSwitching(device);
    this.#draw();
    if (reason) this.#unswitched.push({ name: describeDevice(device).replaceAll('\n', ', '), reason });
    if (this.#list.isAnySwitching || this.#unswitched.length === 0) return;
    showAlert(describeSource(this.#page, describeFailures(this.#unswitched)));
    this.#unswitched = [];
  }

  /** Tells why the device could not be switched. */
  async #sendSwitched(device: DeviceConfig, isEnabled: boolean): Promise<string | undefined> {
    const failureText = _('Error in saving device.');
    const reading = await this.#followed.readAgain(device);
    if (reading !== 'whole')
      return describeUnread(reading, failureText, _('The IP cameras could not be loaded.'));
    const held = this.#find(device);
    if (!held || this.#page.ending.aborted) return undefined;
    const switched = copyOf(held, { enabled: isEnabled });
    const order = new Order(switched);
    this.#followed.expect(order, { replaces: held, becomes: switched });
    const status = await new Promise<ResponseStatus>((resolve) => switched.updateDevice(resolve));
    if (this.#page.ending.aborted) return undefined;
    order.end(outcomeOf(status));
    if (order.state === 'confirmed') {
      this.#readAgain(order);
      return undefined;
    }
    void this.#followed.readAgain();
    return describeFailure(status, failureText);
  }

  /** After a change that was confirmed, the lists of cameras follow as soon as the system has stored it. */
  #readAgain(order: Order): void {
    void this.#followed.readAgain();
    const { server } = this.#page.system ?? {};
    if (server) void order.untilStored().then(() => readCamerasAgain(server, 'device'));
  }

  #draw(): void {
    const subject = this.#subject;
    const isNew = subject.is === 'newDevice';
    const device = subject.is === 'device' ? subject.device : undefined;
    const { isEdited, isComplete } = this.#fields;
    this.#edit.setEdited(isEdited);
    const title = isNew ? _('New IP Camera') : (device?.name ?? _('IP Camera'));
    if (this.#title.textContent !== title) this.#title.textContent = title;
    const isSwitching = device !== undefined && this.#list.isSwitching(device);
    setDisabled(this.#buttons.new, isNew);
    setDisabled(this.#buttons.delete, !device);
    setDisabled(this.#buttons.cancel, subject.is === 'nothing');
    setDisabled(this.#buttons.apply, !isEdited || isSwitching || !isComplete);
  }
}
