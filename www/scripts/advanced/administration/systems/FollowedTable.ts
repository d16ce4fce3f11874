import type { Topic } from '../../../api-v2/channel/Subscription';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Server } from '../../../api-v2/Server';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import type { Column } from '../../kit/table/Column';
import { Table } from '../../kit/table/Table';
import type { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { Followed, type Source } from '../Followed';
import { FollowedList } from '../FollowedList';

type FollowedTableConfig<Item> = {
  page: ConfigPage;
  subscriptions: SubscriptionManager;
  /** The class of the table's element. That of what is said above it begins with the same word. */
  name: 'usage' | 'plugins';
  columns: readonly Column<Item>[];
  topic: Topic;
  read: (server: Server, callback: (status: ResponseStatus, items?: readonly Item[]) => void) => void;
  /** Tells items apart as far as a recorder does. */
  factsOf: (item: Item) => readonly string[];
  /** What the ids of the rows begin with. */
  rowName: string;
  emptyText: string;
  onChoose: () => void;
  /** Whether what a recorder leaves out is likely there still. Otherwise each list counts as it is. */
  isLasting: boolean;
};

/** One list of things that have no ids, followed for as long as its page is shown. */
export class FollowedTable<Item extends object> {
  readonly #table: Table<Item>;
  readonly #keys = new WeakMap<Item, string>();
  #items: readonly Item[] = [];

  constructor(config: FollowedTableConfig<Item>) {
    const { page, subscriptions, name, columns, topic, read, rowName, emptyText, onChoose } = config;
    const notice = partOf(page.container, `.${name}Notice`);
    const keyOf = (item: Item) => this.#keys.get(item) ?? '';
    const [first] = columns;
    this.#table = new Table(partOf(page.container, `.${name}`, HTMLTableElement), {
      columns,
      keyOf,
      order: first && [[first.name, 'ascending']],
      decorate: (row, item) => {
        const id = `${rowName}-${this.#items.indexOf(item)}`;
        if (row.id !== id) row.id = id;
      },
      onChoose: (item) => {
        onChoose();
        this.#table.select(keyOf(item));
      },
    });
    const source: Source<readonly Item[]> = {
      topic,
      read: (server, callback) =>
        read(server, (status, items) => callback(status, items && this.#nameItems(items, config))),
      pick: (items: readonly Item[]) => this.#nameItems(items, config),
      show: (items) => {
        this.#items = items;
        this.#table.setRows(items);
        const text = items.length === 0 ? emptyText : '';
        if (notice.textContent !== text) notice.textContent = text;
      },
      onFailure: () => {
        notice.textContent = _('The list could not be read.');
      },
    };
    if (config.isLasting) new FollowedList<Item>(page, subscriptions, { ...source, keyOf });
    else new Followed(page, subscriptions, source);
  }

  unselect(): void {
    this.#table.select(undefined);
  }

  /** Two items that are the same in all that counts are told apart by their order. */
  #nameItems(items: readonly Item[], { factsOf }: FollowedTableConfig<Item>): readonly Item[] {
    const counts = new Map<string, number>();
    for (const item of items) {
      const facts = JSON.stringify(factsOf(item));
      const count = counts.get(facts) ?? 0;
      counts.set(facts, count + 1);
      this.#keys.set(item, `${facts} ${count}`);
    }
    return items;
  }
}
