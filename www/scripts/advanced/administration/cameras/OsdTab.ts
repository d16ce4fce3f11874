/*
 * Keeps the text as the system tells it apart from what the user has changed, and lays one over
 * the other whenever it draws, previews or sends. Readings and published news replace the stored
 * text, and the user's changes survive them until they are confirmed, taken back or cancelled.
 * Apply reads the text again before sending an edited one, while a name goes out without that.
 * Every path ends in #draw, which brings the fields, the buttons, the lock and the preview in line
 * with the current state.
 */
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import { osdPosition } from '../../../api-v2/head/fonts';
import type { ItemId } from '../../../api-v2/ItemId';
import type { Camera } from '../../../api-v2/video/Camera';
import { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../../core/bus';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { showAlert } from '../../kit/modal/showAlert';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import { listsOf, readCamerasAgain } from '../../systems/systemLists';
import { ApplyToDialog } from '../ApplyToDialog';
import type { ConfigPage } from '../ConfigPage';
import { expectName } from '../expectName';
import { Followed } from '../Followed';
import { type Change, FormEdit } from '../FormEdit';
import { Order } from '../Order';
import { Orders } from '../Orders';
import { setDisabled } from '../setDisabled';
import { OsdFields } from './OsdFields';
import { isFontOffered } from './osdChoices';
import { previewKeyOf } from './previewKeyOf';
import { readText } from './readText';

type Listed = { readonly cameraId: ItemId; readonly osdInfo: CameraOsdInfo };

/** The library hands out one record, which changes with every reading. */
const copyOf = (osd: CameraOsdInfo, changes: Partial<CameraOsdInfo> = {}): CameraOsdInfo =>
  Object.assign(new CameraOsdInfo(), osd, changes);

/** Names a camera, and sets the text that stands in its picture. The preview shows every edit at once. */
export class OsdTab {
  readonly #page: ConfigPage;
  readonly #camera: Camera;
  readonly #name: HTMLInputElement;
  /** What the name field says without the user. */
  #shownName: string;
  readonly #fields: OsdFields;
  readonly #form: FormEdit;
  readonly #followed: Followed<CameraOsdInfo>;
  readonly #dialog: ApplyToDialog;
  readonly #buttons: Readonly<Record<'apply' | 'cancel' | 'applyTo', HTMLButtonElement>>;
  /** The camera has one text. */
  readonly #orders = new Orders<CameraOsdInfo>({ keyOf: () => 'text' });
  /**
   * Undefined until the first reading succeeds. Until then no text counts as edited and none is
   * sent, but the name can be changed.
   */
  #stored: CameraOsdInfo | undefined;
  /** What the user has chosen. All the rest goes back as the system tells it. */
  #changes: Partial<CameraOsdInfo> = {};

  constructor(page: ConfigPage, camera: Camera) {
    const { container, ending } = page;
    this.#page = page;
    this.#camera = camera;
    const form = partOf(container, 'form');
    const button = (name: string, onClick: () => void) => {
      const element = partOf(container, `button.${name}`, HTMLButtonElement);
      element.addEventListener('click', onClick);
      return element;
    };
    this.#buttons = {
      apply: button('apply', () => this.#apply()),
      cancel: button('cancel', () => this.#restore()),
      applyTo: button('applyTo', () => {
        if (this.#stored) publish('showApplyToDialog', this.#stored, camera);
        // Comes after the publishing, so that #draw finds the dialog open and locks the settings.
        this.#draw();
      }),
    };
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      // Enter in a field submits the form without a click on Apply, so the state of that button
      // has to be checked here.
      if (!this.#buttons.apply.disabled) this.#apply();
    });
    this.#shownName = camera.name;
    this.#name = partOf(form, '.name', HTMLInputElement);
    this.#name.value = camera.name;
    this.#name.addEventListener('input', () => this.#draw());
    this.#fields = new OsdFields({
      form,
      onChange: (changes) => {
        // Adds to the earlier choices: a size chosen after a font must not drop the font.
        Object.assign(this.#changes, changes);
        this.#draw();
      },
    });
    this.#dialog = new ApplyToDialog({
      node: partOf(container, '.applyToDialog'),
      camera,
      page,
      onClosed: () => this.#draw(),
    });
    this.#form = new FormEdit({
      page,
      subject: () => camera.name,
      locked: [form, partOf(container, '.buttons')],
    });

    page.whileShown((until) => {
      this.#draw(); // the preview is a new one
      // A new name of the camera arrives this way. Updates of other servers are ignored.
      subscribe('serverCamerasUpdated', ({ id }) => void (id === camera.server.id && this.#draw()), until);
    });
    this.#followed = new Followed<CameraOsdInfo>(page, new SubscriptionManager(ending), {
      topic: pubSubTopic.cameraOsd,
      read: (_server, callback) => readText(camera, callback),
      // The news lists several cameras. If this one isn't among them, the stored text stays as it
      // is.
      pick: (listed: readonly Listed[]) =>
        listed.find(({ cameraId }) => `${cameraId}` === `${camera.id}`)?.osdInfo ?? this.#stored,
      show: (osd) => {
        this.#stored = copyOf(osd);
        this.#draw();
      },
      orders: this.#orders,
      onFailure: (until) =>
        showAlert(_('The on-screen text could not be read.'), undefined, undefined, until),
    });
  }

  /** What the camera would have after "Apply". Where there is no text, nothing else of it counts. */
  get #edited(): CameraOsdInfo | undefined {
    if (!this.#stored) return undefined;
    // The position counts as chosen, or else as stored. With size 24 and then "None" chosen, only
    // the position is laid over the stored text, and the size is left out.
    const { position = this.#stored.position } = this.#changes;
    return copyOf(this.#stored, position === osdPosition.none ? { position } : this.#changes);
  }

  get #isTextEdited(): boolean {
    // Both sides come from the same stored text, and assigning to a key that exists doesn't move
    // it, so equal texts give equal strings. Before the first reading both are undefined, which
    // counts as not edited.
    return JSON.stringify(this.#edited) !== JSON.stringify(this.#stored);
  }

  #restore(): void {
    this.#changes = {};
    this.#name.value = this.#shownName;
    this.#draw();
  }

  #apply(): void {
    // With only a new name there is no need to know the text, so a camera whose text can't be read
    // can still be renamed.
    if (!this.#isTextEdited) this.#send();
    else {
      void this.#form.merge({
        // setOsdInfo gets a whole text, so an outdated one would undo what others changed. If the
        // user chose size 24 and somebody else has set Tahoma since, the text sent has both.
        read: () => this.#followed.readAgain(),
        failureText: _('Failed to apply the settings.'),
        unreadText: _('The on-screen text could not be read.'),
        onMerged: () => {
          // Drawing first drops the user's choices if the new reading already has them. #send then
          // finds no edited text and leaves it out.
          this.#draw();
          this.#send();
        },
      });
    }
  }

  /** Sends what was changed, and nothing that only stands there. */
  #send(): void {
    const osd = this.#edited;
    const name = this.#name.value;
    const text = osd && this.#isTextEdited && this.#orderText(osd);
    const naming = name !== this.#camera.name && this.#orderName(name);
    // Takes none, one or both. The two changes are confirmed or refused separately.
    this.#form.save(...[text, naming].filter((change) => !!change));
  }

  #orderText(osd: CameraOsdInfo): Change {
    const order = new Order(osd);
    const readAgain = () => this.#followed.readAgain();
    // Tells which text gives way to which, so that a reading that still has the old one needn't
    // pass for news.
    this.#orders.add(order, { replaces: this.#stored, becomes: osd });
    return {
      order,
      send: (callback) => this.#camera.config.setOsdInfo(callback, osd),
      onConfirmed: () => {
        // Stored text and changes are switched together before drawing. With the changes cleared
        // alone, the fields would jump back to the old text.
        this.#stored = osd;
        this.#changes = {};
        this.#draw();
        void readAgain();
      },
      failureText: _('Failed to apply the settings.'),
      readAgain,
    };
  }

  #orderName(name: string): Change {
    const camera = this.#camera;
    const { system } = this.#page;
    const order = new Order(name);
    if (system) expectName(listsOf(system).cameras, order, camera);
    const readAgain = async () => readCamerasAgain(camera.server, 'name');
    return {
      order,
      send: (callback) => camera.setName(callback, name),
      onConfirmed: () => {
        this.#draw();
        void readAgain();
      },
      failureText: _('Failed to update the camera name.'),
      readAgain,
    };
  }

  #draw(): void {
    const { name } = this.#camera;
    // The field follows a new name only if the user hasn't touched it. If "Reception" becomes
    // "Lobby", an untouched field says "Lobby". A typed "Desk" stays, and Cancel then leads to
    // "Lobby". The comparison needs the former #shownName, so that is updated afterwards.
    if (this.#name.value === this.#shownName && name !== this.#shownName) this.#name.value = name;
    this.#shownName = name;
    const osd = this.#edited;
    if (osd && this.#stored) this.#fields.draw(osd, this.#stored);

    const isOtherText = this.#isTextEdited;
    if (osd && !isOtherText) this.#changes = {}; // what was taken back is no wish against later news
    const isEdited = isOtherText || this.#name.value !== name;
    this.#form.setEdited(isEdited);
    // While the dialog is open the buttons stay as they are. Its onClosed draws again and catches
    // up.
    if (!this.#dialog.isOpen) {
      const { apply, cancel, applyTo } = this.#buttons;
      setDisabled(cancel, !isEdited);
      // An empty name blocks Apply only as an edit. A camera that has no name can still get
      // another text.
      const isNameMissing = this.#name.value !== name && this.#name.value.trim() === '';
      setDisabled(apply, !isEdited || isNameMissing);
      // The dialog is given the stored text, so it isn't offered while the fields show something
      // that hasn't been applied.
      setDisabled(applyTo, isEdited || !osd);
    }
    // The others get what stands here, so nobody changes it while that is open.
    partOf(this.#page.container, '.osdSettings').inert = this.#dialog.isOpen;
    // News is drawn in a hidden tab too, but the preview gets it when the tab is shown again.
    if (osd && this.#page.isShown) {
      publish('showOsd', previewKeyOf(this.#camera), this.#name.value, osd, !isFontOffered(osd.font));
    }
  }
}
