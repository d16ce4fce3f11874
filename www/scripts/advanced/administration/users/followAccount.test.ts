/*
 * Checks which kind of news `followAccount` reports when the list of accounts has come again. Each
 * case combines the account that was open, the one last known, a change sent from here, and what
 * is listed now; only `is` of the answer is compared.
 */
import { expect, test } from 'vitest';
import { User } from '../../../api-v2/admin/User';
import { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { Order } from '../Order';
import { followAccount, type News } from './followAccount';

const groups = ['Guards', 'Night'].map((name) => new UserGroup(name));
/**
 * Without a group name the account belongs to 'Guards', one of the two groups listed.
 */
const account = (username: string, groupName = 'Guards') => new User(null, username, groupName);
const ines = account('ines');
const renamed = account('ines v.', 'Night');

/**
 * `known` falls back to `user`, so only cases without an open account need to name it.
 */
type Case = {
  what: string;
  user?: User;
  known?: User;
  sent?: { user?: User };
  listed?: User;
  news: News['is'];
};

// 'Late' isn't among the groups, so that move isn't news yet. An empty `sent` stands for a
// deletion, a missing one for no change from here.
test.each<Case>([
  { what: 'that is as it was', user: ines, listed: ines, news: 'same' },
  { what: 'that somebody else has moved', user: ines, listed: account('ines', 'Night'), news: 'regrouped' },
  { what: 'whose group has not come yet', user: ines, listed: account('ines', 'Late'), news: 'same' },
  {
    what: 'that was renamed and moved here',
    user: ines,
    sent: { user: renamed },
    listed: renamed,
    news: 'renewed',
  },
  {
    what: 'that was not renamed after all',
    user: ines,
    sent: { user: renamed },
    listed: ines,
    news: 'same',
  },
  { what: 'that was deleted here', user: ines, sent: {}, news: 'deleted' },
  { what: 'that somebody else has deleted', user: ines, news: 'gone' },
  { what: 'that is still gone', known: ines, news: 'same' },
  { what: 'that has come back', known: ines, listed: ines, news: 'renewed' },
  { what: 'that was made here', sent: { user: ines }, listed: ines, news: 'renewed' },
  { what: 'that somebody else has made', listed: ines, news: 'same' },
  {
    what: 'that somebody else has made a moment before',
    sent: { user: renamed },
    listed: account('ines v.'),
    news: 'same',
  },
])('an account $what is $news', ({ user, known = user, sent, listed, news }) => {
  const lists = { users: listed ? [account('piet'), listed] : [account('piet')], groups };
  // An empty object is truthy, so a deletion gets its order too.
  const order = sent && new Order(sent);
  expect(followAccount({ user, known, order }, lists).is).toBe(news);
});
