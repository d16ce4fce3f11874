import type { Callback } from '../request/call';
import type { Service } from '../Service';

export class NetworkAddress {}
export class ServiceAddresses {}
export class ServiceCapabilites {}

export class FriendlyName {
  constructor(readonly service: Service) {}
  ask(_callback: Callback<[string]>): void {
    throw new Error('not built yet');
  }
}

export function getAddresses(
  _service: Service,
  _callback: Callback<[ServiceAddresses, readonly string[]]>,
): void {
  throw new Error('not built yet');
}
export function getCapabilites(_service: Service, _callback: Callback<[ServiceCapabilites]>): void {
  throw new Error('not built yet');
}
export function getResourceKey(_service: Service, _callback: Callback<[string]>): void {
  throw new Error('not built yet');
}
