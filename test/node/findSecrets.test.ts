/*
 * Hides one secret in texts and bytes of many encodings and checks that `findSecrets` tells of it,
 * and that it refuses secrets which could turn up by chance.
 */
import { expect, test } from 'vitest';
import { findSecrets } from '../findSecrets';

/**
 * The umlaut, quotes, backslash, ampersand and final space are characters that JSON or addresses
 * write differently.
 */
const SECRET = 'pä "ss"\\&1 ';
const inJson = JSON.stringify({ a: SECRET });

// Base64 turns three bytes into four characters, so the same secret looks different after 0, 1 and
// 2 bytes.
test.each([
  { form: 'as it is', content: `password: ${SECRET}` },
  { form: 'in the bytes of a file', content: Buffer.from(`\xff${SECRET}`) },
  { form: 'in an address', content: `/login.web?p=${encodeURIComponent(SECRET)}&l=1` },
  { form: 'in a form', content: `${new URLSearchParams({ p: SECRET })}` },
  { form: 'in JSON', content: inJson },
  { form: 'in JSON within JSON', content: JSON.stringify({ document: inJson }) },
  { form: 'in JSON of plain characters', content: inJson.replace('ä', '\\u00e4') },
  ...['', '1', '12'].map((before) => ({
    form: `in base64, after ${before.length} bytes`,
    content: Buffer.from(`${before}${SECRET}.`).toString('base64'),
  })),
  { form: 'in the base64 of addresses', content: Buffer.from(inJson).toString('base64url') },
])('a secret is found $form, and another one is not', ({ content }) => {
  // The whole list is compared: one finding, and none for the second secret.
  expect(findSecrets(content, [SECRET, '0x5ec3e7'])).toEqual([
    expect.stringContaining(`"${SECRET}" stands in`),
  ]);
});

test.each(['gate', '0x1f', ''])('a secret such as "%s" is refused, since it stands anywhere', (secret) => {
  expect(() => findSecrets('nothing', [secret])).toThrow('by chance');
});
