import type { Service } from '../Service';

export class ServiceAuth {
  type = '';
  token = '';
  constructor(readonly service: Service | null = null) {}
}
