export class ServiceJpegForwardingSettings {}
