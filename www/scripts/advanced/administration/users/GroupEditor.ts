import { accessLevelType } from '../../../api-v2/head/permissionTables';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { keyOf } from '../../items/keyOf';
import { Tree } from '../../kit/tree/Tree';
import { byName } from '../../systems/order';
import type { ConfigPage } from '../ConfigPage';
import type { Order } from '../Order';
import type { Account } from './Accounts';
import type { CameraPreview } from './CameraPreview';
import { drawPermissions, type PermissionItem } from './drawPermissions';
import { drawPrivileges } from './drawPrivileges';
import {
  awaitedKinds,
  canStopConfiguring,
  changeAll,
  changeItem,
  changePrivileges,
  dropHeld,
  editGroup,
  type GroupEdits,
  isChanged,
  ptzPriorityOf,
  wholeEdits,
} from './editGroup';
import { type GroupChoice, GroupFields } from './GroupFields';
import { isConfiguring, isCustom, isEditable, type Kind } from './groupRights';
import { OfferedRows } from './OfferedRows';

type GroupEditorConfig = {
  page: ConfigPage;
  form: HTMLElement;
  preview: CameraPreview;
  /** The user has changed something. The page answers with `draw`. */
  onChange: () => void;
};

/** The group half of the form: which group an account has, and what that group is and may do. */
export class GroupEditor {
  readonly #page: ConfigPage;
  readonly #rows: OfferedRows;
  readonly #fields: GroupFields;
  readonly #preview: CameraPreview;
  readonly #privileges: Tree;
  readonly #permissions: Tree<PermissionItem>;
  /** Says why no cameras can be chosen. */
  readonly #openToAll: HTMLElement;
  readonly #onChange: () => void;
  #groups: readonly UserGroup[] = [];
  #choice: GroupChoice = { is: 'none' };
  /** They belong to the chosen group, and end with the choice. */
  #edits: GroupEdits = {};

  constructor({ page, form, preview, onChange }: GroupEditorConfig) {
    this.#page = page;
    this.#rows = new OfferedRows(page);
    this.#preview = preview;
    this.#onChange = onChange;
    this.#fields = new GroupFields({
      form,
      onChoose: (choice) => {
        this.#choice = choice;
        this.#change(choice.is === 'new' ? { name: _('New User Group...') } : {});
      },
      onName: (name) => this.#change({ ...this.#edits, name }),
      onPtzPriority: (ptzPriority) => this.#change({ ...this.#edits, ptzPriority }),
    });
    this.#privileges = new Tree(partOf(form, '.privilegesList'), { label: _('Privileges') });
    const permissions = partOf(form, '.permissionsListContainer');
    this.#openToAll = partOf(permissions, '.openToAll');
    this.#permissions = new Tree(partOf(permissions, '.permissionsList'), {
      label: _('Permissions'),
    });
    permissions.addEventListener('click', ({ target }) => {
      const item = target instanceof Element ? this.#permissions.itemAt(target) : undefined;
      if (item) return;
      preview.end();
      this.#markPreviewed();
    });
  }

  /** The name of the chosen group, also while the recorder doesn't list it; a new one has none. */
  get chosenName(): string | undefined {
    return this.#choice.is === 'known' ? this.#choice.name : undefined;
  }

  /** The chosen group as the recorder has it; nothing stands for a new one. */
  get loaded(): UserGroup | undefined {
    return this.#offeredGroups.find(({ name }) => name === this.chosenName);
  }

  /** The chosen group as the recorder is to have it. */
  get edited(): UserGroup | undefined {
    const { loaded } = this;
    const isChosen = loaded !== undefined || this.#choice.is === 'new';
    return isChosen ? editGroup(loaded, this.#edits, this.#rows.offered) : undefined;
  }

  /** Whether other accounts of the group would be able to do something else than before. */
  get areSettingsEdited(): boolean {
    const { loaded, edited } = this;
    return loaded !== undefined && edited !== undefined && isChanged(loaded, edited);
  }

  /** Whether the recorder would get a new group, or another one than it has. */
  get isEdited(): boolean {
    return this.edited?.name !== this.loaded?.name || this.areSettingsEdited;
  }

  get isComplete(): boolean {
    const { edited } = this;
    const { ptzPriority = 1 } = this.#edits;
    const isPriority = Number.isInteger(ptzPriority) && ptzPriority >= 1 && ptzPriority <= 10;
    return !!edited?.name.trim() && isPriority && this.#awaited.length === 0;
  }

  get isNameTaken(): boolean {
    const { loaded, edited } = this;
    return edited !== loaded && this.#groups.some((other) => other !== loaded && other.name === edited?.name);
  }

  /** Chooses a group by its name, which may come later. */
  choose(name: string | undefined): void {
    this.#choose(name === undefined ? { is: 'none' } : { is: 'known', name });
  }

  /** The group of a new account, unless the administrator chooses another one. */
  chooseUsual(): void {
    const usual = this.#groups.find(({ accessLevel }) => accessLevel === accessLevelType.liveAndSearch);
    this.#choose(usual ? { is: 'known', name: usual.name } : { is: 'usual' });
  }

  /** What was changed of another group is dropped. */
  #choose(choice: GroupChoice): void {
    this.#edits = {};
    this.#choice = choice;
  }

  /** The recorder may have a new group from now on, also if no answer comes. */
  noteOrder(order: Order<Account>): void {
    if (this.#choice.is === 'new') this.#choice = { is: 'new', order };
  }

  /** What a group is called in a newer list. Those that every recorder has keep their names. */
  nameIn(groups: readonly UserGroup[], name: string): string {
    const known = this.#groups.find((group) => group.name === name);
    return groups.find(({ guid }) => guid && guid === known?.guid)?.name ?? name;
  }

  /** @param groups as the recorder has them now. What the user has changed stays. */
  setGroups(groups: readonly UserGroup[]): void {
    if (this.#choice.is === 'known') {
      this.#choice = { is: 'known', name: this.nameIn(groups, this.#choice.name) };
    }
    this.#groups = groups.toSorted((one, other) => other.accessLevel - one.accessLevel || byName(one, other));
    if (this.#choice.is === 'usual') this.chooseUsual();
    this.#followOrder();
    this.#keep(this.#edits);
  }

  /** A new group that the recorder has got is changed from then on. If it was refused, one of that name is somebody else's. */
  #followOrder(): void {
    const order = this.#choice.is === 'new' ? this.#choice.order : undefined;
    const name = order?.state === 'refused' ? undefined : order?.sent.group?.name;
    if (name === undefined || !this.#groups.some((group) => group.name === name)) return;
    this.#choice = { is: 'known', name };
    this.#edits = wholeEdits(this.#edits, this.#rows.offered);
  }

  draw(isChoiceLocked: boolean): void {
    this.#rows.note(this.#choice.is === 'new' || Object.keys(this.#edits).length > 0);
    const { edited, loaded } = this;
    const isLocked = isChoiceLocked || !edited || (loaded !== undefined && !isEditable(loaded));
    this.#fields.lock(isChoiceLocked, isLocked);
    const { ptzPriority = ptzPriorityOf(edited) } = this.#edits;
    this.#fields.show({
      choice: this.#choice,
      offered: this.#offeredGroups,
      name: edited && isCustom(edited) ? edited.name : '',
      ptzPriority,
    });
    this.#drawTrees(edited, isLocked);
  }

  #drawTrees(group: UserGroup | undefined, isLocked: boolean): void {
    const { system } = this.#page;
    this.#openToAll.hidden = isLocked || !group || !canStopConfiguring(group, this.#rows.offered);
    if (!system || !group) {
      this.#preview.end();
      this.#privileges.draw([]);
      this.#permissions.draw([]);
      return;
    }
    if (isConfiguring(group)) this.#preview.end();
    this.#privileges.draw(
      drawPrivileges({
        group,
        offered: this.#rows.offered.privileges,
        isLocked,
        onChange: (values, isGiven) => this.#change(changePrivileges(this.#edits, values, isGiven)),
      }),
    );
    this.#permissions.draw(
      drawPermissions({
        system,
        group,
        isLocked,
        awaited: this.#awaited,
        onChange: (kind, id, isTicked) => this.#change(changeItem(this.#edits, kind, id, isTicked)),
        onChangeAll: (kinds, isTicked) => this.#change(changeAll(this.#edits, kinds, isTicked)),
        onPreview: (camera) => {
          this.#preview.show(camera);
          this.#markPreviewed();
        },
      }),
    );
    this.#markPreviewed();
  }

  #markPreviewed(): void {
    const { camera } = this.#preview;
    this.#permissions.mark(new Set(camera ? [keyOf(camera)] : []));
  }

  #change(edits: GroupEdits): void {
    this.#keep(edits);
    this.#onChange();
  }

  #keep(edits: GroupEdits): void {
    const { loaded } = this;
    this.#edits = loaded ? dropHeld(loaded, edits, this.#rows.offered) : edits;
    if (loaded && !this.isEdited) this.#edits = {};
  }

  /** Whoever belongs to a group of the site's own gives no more than such groups. */
  get #offeredGroups(): readonly UserGroup[] {
    const own = this.#page.system?.server.getCurrentGroup();
    return own && isCustom(own) ? this.#groups.filter(isCustom) : this.#groups;
  }

  /** The kinds whose missing rows would decide what the group gets. */
  get #awaited(): readonly Kind[] {
    return awaitedKinds(this.loaded, this.#edits, this.#rows.offered, this.#rows.late);
  }
}
