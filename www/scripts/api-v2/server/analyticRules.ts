import type { AnalyticRule } from '../events';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
export function getAnalyticRules(_server: Server, _callback: Callback<[AnalyticRule[]]>): void {
  throw new Error('not built yet');
}
