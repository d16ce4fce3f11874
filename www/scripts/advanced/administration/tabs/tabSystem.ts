/*
 * Lets the user rename a system and switch it to UTF-8, and shows what its recorder tells of its
 * hardware. Each reading ends in #show, which keeps the record in #stored; the field is compared
 * with that record to tell whether there is an edit. A rename is noted as an order before it is
 * sent, and once confirmed its record takes the place of the stored one. Both kinds of change lead
 * back to a new reading, so the tab ends up with what the recorder really holds.
 */
import { SystemConfig } from '../../../api-v2/admin/SystemConfig';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { openModal } from '../../kit/modal/openModal';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import { serviceLinks } from '../../systems/serviceLinks';
import { tellName } from '../../systems/tellName';
import type { ConfigPage, PageScript } from '../ConfigPage';
import { expectName } from '../expectName';
import { Followed } from '../Followed';
import { FormEdit } from '../FormEdit';
import { Order } from '../Order';
import { Orders } from '../Orders';
import { describeSource, outcomeOf, tellOfFailure } from '../outcome';
import { describeHardware } from '../systems/describeHardware';

export { default as markup } from '../../../../partials/tabSystem.html?raw';

/** With fewer facts than this, a recorder has told next to nothing of its hardware. */
const LEAST_FACTS = 5;

/** The tab that names a system, and tells of its hardware. */
export const start: PageScript = (page) => void new SystemTab(page);

class SystemTab {
  readonly #page: ConfigPage;
  readonly #name: HTMLInputElement;
  readonly #form: FormEdit;
  readonly #followed: Followed<SystemConfig>;
  /**
   * A tab has a single record, so a constant does as its key. The name is the one fact compared,
   * as it is the one thing an order changes here.
   */
  readonly #orders = new Orders<SystemConfig>({
    keyOf: () => 'system',
    factsOf: ({ systemName }) => systemName,
  });
  /**
   * The record read or confirmed last. Until the first reading it is undefined, and renaming or
   * asking for UTF-8 does nothing.
   */
  #stored: SystemConfig | undefined;

  constructor(page: ConfigPage) {
    const { container } = page;
    this.#page = page;
    this.#name = partOf(container, '.systemName', HTMLInputElement);
    const form = partOf(container, 'form');
    const apply = partOf(container, '.apply', HTMLButtonElement);
    const cancel = partOf(container, '.cancel', HTMLButtonElement);
    // The callback uses the field and both buttons, so these are found first.
    this.#form = new FormEdit({
      page,
      locked: [form, partOf(container, '.formButtons')],
      // With a blank name typed, Cancel can be pressed while Apply can't: there is an edit to
      // undo, but no name to send.
      onState: (state) => {
        cancel.disabled = state === 'stored' || state === 'sending';
        apply.disabled = cancel.disabled || this.#name.value.trim() === '';
      },
    });
    this.#name.addEventListener('input', () => this.#noteEdit());
    // Enter in the field submits the form without a click on Apply, so the button's state is asked
    // for here. Without preventDefault the browser would leave the page.
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      if (!apply.disabled) this.#rename();
    });
    apply.addEventListener('click', () => this.#rename());
    cancel.addEventListener('click', () => {
      // Setting the value from code fires no input event, so the edit has to be noted by hand.
      this.#name.value = this.#stored?.systemName ?? '';
      this.#noteEdit();
    });
    partOf(container, '.utf8Support button').addEventListener('click', () => this.#askForUtf8());
    const unread = partOf(container, '.unread');
    partOf(unread, 'button').addEventListener('click', () => this.#followed.readAgain());

    // Comes last, because #show needs the field and the form. The listeners above reach it only
    // when they are called.
    this.#followed = new Followed<SystemConfig>(page, new SubscriptionManager(page.ending), {
      topic: pubSubTopic.server,
      read: (server, callback) => server.getSystemInformation(callback),
      pick: () => undefined, // the topic tells that something has changed, and not what
      show: (system) => this.#show(system),
      orders: this.#orders,
      onFailure: () => {
        unread.hidden = false;
      },
    });
  }

  /** What the user has typed stays, whatever the recorder tells meanwhile. */
  #show(system: SystemConfig): void {
    const { container } = this.#page;
    partOf(container, '.unread').hidden = true;
    partOf(container, '.sheet').hidden = false;
    if (!this.#form.isEdited && this.#name.value !== system.systemName) this.#name.value = system.systemName;
    // Replaced even while the user types, so Cancel goes back to the newest name and not to the
    // one that stood there when typing began.
    this.#stored = system;
    if (this.#form.isEdited) this.#noteEdit(); // a change without an answer may have been carried out

    partOf(container, '.utf8Support button').hidden = system.isUtf8;
    partOf(container, '.utf8Support p').hidden = !system.isUtf8;
    const facts = system.hardwareInfo ? describeHardware(system.hardwareInfo) : [];
    // Empty facts don't count: with four filled ones the table stays invisible, with five it
    // appears.
    const isTelling = facts.filter(Boolean).length >= LEAST_FACTS;
    partOf(container, '.systemInformation').classList.toggle('invisible', !isTelling);
    // Facts and places are matched by position, so the order in describeHardware must be that of
    // the dd elements in the markup. A place without a fact is emptied.
    for (const [index, place] of container.querySelectorAll('.systemInformationTable dd').entries()) {
      const fact = facts[index] ?? '';
      // Writing the same text again would replace the text node, and a selection in it would be
      // lost.
      if (place.textContent !== fact) place.textContent = fact;
    }
  }

  /**
   * Typing the stored name back ends the edit. Nothing is trimmed, so "Warehouse" with a space
   * after it is a change. Before the first reading, the field is compared with an empty name.
   */
  #noteEdit(): void {
    this.#form.setEdited(this.#name.value !== (this.#stored?.systemName ?? ''));
  }

  #rename(): void {
    const system = this.#stored;
    const name = this.#name.value;
    if (!system?.server) return;
    const { server } = system;
    // A copy, so the record that was read keeps its old name in case the order fails. Starting
    // from a new SystemConfig gives the copy its methods.
    const renamed = Object.assign(new SystemConfig(), system, { systemName: name });
    const order = new Order(name);
    // Noted before it is sent, so that a reading that arrives in between can be judged with the
    // order known.
    this.#orders.add(order, { replaces: system, becomes: renamed });
    if (serviceLinks.systems) expectName(serviceLinks.systems, order, server);
    const readAgain = () => this.#followed.readAgain();
    this.#form.save({
      order,
      send: (callback) => system.setSystemName(callback, name),
      onConfirmed: () => {
        // Set at once, without waiting for the reading below, so that the field is compared with
        // the new name from here on.
        this.#stored = renamed;
        tellName(server);
        void readAgain();
        void serviceLinks.systems?.join();
      },
      failureText: _('Could not update system name.'),
      readAgain,
    });
  }

  #askForUtf8(): void {
    const system = this.#stored;
    if (!system) return;
    const dialog = openModal({
      title: _('Enable UTF-8 Support'),
      content: partOf(this.#page.container, '.utf8Warning'),
      buttons: {
        yes: {
          text: _('Yes'),
          onPress: () => {
            // The dialog stays open until the answer comes; a second press would send the request
            // again.
            dialog.changeButton('yes', { disabled: true });
            system.enableSystemUtf8((status) => {
              dialog.close();
              // The answer may come after the page has ended. Then there is nobody to tell and
              // nothing to read for.
              if (this.#page.ending.aborted) return;
              if (outcomeOf(status) !== 'confirmed') {
                tellOfFailure(
                  status,
                  `${describeSource(this.#page)}\n${_('Could not enable UTF-8 support.')}`,
                );
              }
              // Done after a failure too, since a change without an answer may have been carried
              // out.
              this.#followed.readAgain();
            });
          },
        },
        no: { text: _('No') },
      },
      isMessage: true,
      size: { width: 400 },
      // Taken off when the dialog closes, so the end of the page doesn't close it a second time.
      // It must be the same function that is added below.
      onClosed: () => this.#page.ending.removeEventListener('abort', dialog.close),
    });
    this.#page.ending.addEventListener('abort', dialog.close, { once: true });
  }
}
