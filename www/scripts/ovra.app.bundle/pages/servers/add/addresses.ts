import * as KZWEB2 from '../../../../api-v2';
import { schemeOf } from '../../../libs/connection/enteredAddress';
import { toUrl } from '../../../stores/container/WebService';
import ServiceStore from '../../../stores/ServiceStore';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

// Not a URL parser, which takes the "host:" of "host:8080" for a scheme.
const SCHEME_AND_HOST = /^[^/]+:\/\/./;

/** The address that requests would go to: with a scheme, and a "/" at its end. */
export function normaliseAddress(typed: string): string {
  const service = new KZWEB2.Service();
  service.setUrl(toUrl(typed));
  return service.url();
}

/** Undoes the capital with which a phone begins every text. The host stays as it was typed. */
export const lowerScheme = (typed: string): string =>
  typed.replace(/^\s*http[^/]*(?=:\/\/)/i, (scheme) => scheme.toLowerCase());

/** Why an address can't be that of a further web service; untranslated. */
export function addressError(typed: string, services: readonly KZWEB2.Service[]): string | undefined {
  const address = typed.trim();
  if (SCHEME_AND_HOST.test(address) && !schemeOf(address)) return VALIDATION_RESPONSE_STRINGS.invalidUrl;
  const taken = services.flatMap((service) => [
    service.url(),
    ServiceStore.getUserData(service)?.enteredUrl ?? service.url(),
  ]);
  const isTaken = taken.map(normaliseAddress).includes(normaliseAddress(address));
  return isTaken ? VALIDATION_RESPONSE_STRINGS.duplicateAddress : undefined;
}

/** Whether only a part of an IP address was typed. Parsers fill that up with zeros, so that it leads to somebody else. */
export const isPartOfIp = (typed: string): boolean =>
  /^(https?:\/\/)?\d+(\.\d+){0,2}\.?(?![^:/])/i.test(toUrl(typed));

/** Blanks around an address do no harm: keyboards add them, and they are cut off. */
export const blankError = (typed: string): string | undefined =>
  /\s/.test(typed.trim()) ? VALIDATION_RESPONSE_STRINGS.validServerAddress : undefined;
