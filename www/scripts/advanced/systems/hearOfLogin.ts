import { reloadAnyway } from './askToLogOut';
import { CHOICES, NEWCOMER, readList, USER, writeList } from './localStore';
import { readChoices } from './storedChoices';
import { deleteTokens } from './tokenVault';

/**
 * Notes who has logged in to the web service. Whoever comes after somebody else gets none of their log-ins to systems, and each
 * window begins anew, with the screen that stands in its address. Before the first name was noted, nobody can tell: then they stay.
 */
export async function hearOfLogin(): Promise<void> {
  const [name] = readList(NEWCOMER);
  if (name === undefined) return;
  const [user = name] = readList(USER);
  if (user !== name) {
    await deleteTokens();
    writeList(CHOICES, [{ ...readChoices(readList(CHOICES)[0]), token: [] }]);
  }
  writeList(USER, [name]); // the other windows hear of it
  localStorage.removeItem(NEWCOMER);
  if (user === name) return;
  reloadAnyway();
  await new Promise(() => {}); // nothing goes on here
}
