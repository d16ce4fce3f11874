import { expect, test } from 'vitest';
import { addService } from '../../../../../../test/browser/addService';
import { addressError, blankError, lowerScheme } from './addresses';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

const { invalidUrl, duplicateAddress, validServerAddress } = VALIDATION_RESPONSE_STRINGS;

test.each([
  ['yard.example:8080', undefined],
  [' yard.example ', undefined],
  ['HTTPS://yard.example', undefined],
  ['ftp://', undefined],
  ['ftp://yard.example', invalidUrl],
  ['yard .example', validServerAddress],
  ['http://yard.example/a b', validServerAddress],
  ['gate.example ', duplicateAddress],
  ['http://guard:door@gate.example/?from=mail', duplicateAddress],
  ['http://gate.example/advanced.web#view=3', duplicateAddress],
  ['https://gate.example', undefined],
  ['https://relay.example', duplicateAddress],
])('beside gate.example, which is now reached through a relay, "%s" is told: %s', (typed, message) => {
  const service = addService('gate.example');
  service.setUrl('https://relay.example/');
  expect(blankError(typed) ?? addressError(typed, [service])).toBe(message);
});

test.each([
  ['HTTPS://Gate.example/A', 'https://Gate.example/A'],
  ['Http-Gate.example', 'Http-Gate.example'],
  ['FTP://Gate.example', 'FTP://Gate.example'],
])('"%s" is kept as "%s"', (typed, kept) => {
  expect(lowerScheme(typed)).toBe(kept);
});
