export class ServerDetailInfo {}
