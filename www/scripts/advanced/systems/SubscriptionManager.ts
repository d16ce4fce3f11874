/** Follows live changes of systems for the component that owns it. */
export class SubscriptionManager {}
