export { emptyBrowserCredentials, findBrowserCredentials } from './database';
export { type CredentialStorage, Vault, type VaultState } from './Vault';
