export class ServiceVersion {}
