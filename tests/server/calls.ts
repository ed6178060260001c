import type { ChangeRecord } from '../../src/domain/commands/change-records';
import type { Business, Member } from './business';
import type { Journal } from './commands';
import type { Faults } from './faults';

export interface Session {
  member: Member;
  refreshToken: string;
  /** The answers given to refreshes of the session before, by their request's id. */
  rotations: Map<string, object>;
}

export interface ServerState {
  business: Business;
  journal: Journal;
  sessions: Map<string, Session>;
  snapshots: Map<string, { cursor: number; epoch: string; changes: ChangeRecord[] }>;
  photos: Map<string, Buffer>;
  faults: Faults;
}

/** A call before anybody knows who makes it. */
export interface OpenCall extends ServerState {
  body: Record<string, unknown>;
  headers: Headers;
  path: readonly string[];
}

export interface Call extends OpenCall {
  session: Session;
}

export class HttpError extends Error {
  readonly status: number;
  readonly code: string | undefined;

  constructor(status: number, message: string, code?: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}
