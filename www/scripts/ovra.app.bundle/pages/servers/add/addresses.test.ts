import { expect, test } from 'vitest';
import { addService } from '../../../../../../test/browser/addService';
import { addressError, blankError, isPartOfIp, lowerScheme, normaliseAddress } from './addresses';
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
  ['192.168.001.010:8080', 'http://192.168.1.10:8080/'],
  ['https://010.000.008.100/vms', 'https://10.0.8.100/vms/'],
  ['007.gate.example', 'http://007.gate.example/'],
  ['1.02.03.04.example', 'http://1.02.03.04.example/'],
])('"%s" leads to %s', (typed, address) => {
  expect(normaliseAddress(typed)).toBe(address);
});

test.each([
  ['192.168.1', true],
  ['http://10.1.:8080', true],
  ['3232235777/', true],
  ['192.168.1.10', false],
  ['24.example', false],
  ['24', true],
  ['', false],
])('whether "%s" is only a part of an IP address: %s', (typed, isPart) => {
  expect(isPartOfIp(typed)).toBe(isPart);
});

test.each([
  ['HTTPS://Gate.example/A', 'https://Gate.example/A'],
  ['Http-Gate.example', 'Http-Gate.example'],
  ['FTP://Gate.example', 'FTP://Gate.example'],
])('"%s" is kept as "%s"', (typed, kept) => {
  expect(lowerScheme(typed)).toBe(kept);
});
