export class UserGroupPermissions {}

export class UserGroup {
  constructor(readonly permissions?: UserGroupPermissions) {}
}
