export class UserPermissions {}
