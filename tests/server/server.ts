import type { IncomingMessage, ServerResponse } from 'node:http';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { syncDatabaseEpochChangedCode, syncGenerationChangedCode } from '../../src/domain/commands/wire';
import type { UserRole } from '../../src/domain/records/app-settings';
import { generateUuid } from '../../src/domain/records/ids';
import { createBusiness, type Member } from './business';
import { HttpError, type OpenCall, type ServerState } from './calls';
import { selfSignedCertificate } from './certificate';
import { createFaults, isRefusal } from './faults';
import { openRoutes, routes } from './routes';
import { expireSessions, sessionExpired } from './sessions';

/**
 * Stands in for the business's server in tests: it speaks the whole protocol over real HTTPS, keeps everything in
 * memory, and can be told to misbehave.
 */
export interface TestServer extends ServerState {
  url: string;
  /** Every access token ends now; refresh tokens stay good unless told otherwise. */
  expireSessions: (options?: { refreshTokensToo?: boolean }) => void;
  /** Whoever is signed in as the member has to do it anew, or learns of the new role with his next refresh. */
  changeRole: (member: Member, role: UserRole, options: { refreshTokensToo: boolean }) => void;
  /** Returns what leads the data back to this moment, as after a broken disk. */
  backUp: () => () => void;
  /** The data count as other data from now on. */
  beginGeneration: () => void;
  close: () => Promise<void>;
}

const slowBodyMs = 300;

export async function startTestServer({ port = 0, business = createBusiness() } = {}): Promise<TestServer> {
  const state: ServerState = {
    business,
    journal: new Map(),
    sessions: new Map(),
    snapshots: new Map(),
    photos: new Map(),
    faults: createFaults(),
  };
  const server = createServer(selfSignedCertificate(), (request, response) => {
    answer(request, response, state).catch((error: unknown) => {
      // A phone that was switched off in the middle of its call is no fault of the server.
      if (!request.destroyed || request.complete) console.error(error);
      response.destroy();
    });
  });
  // As real servers do: a browser repeats by itself what it sent over a connection that broke and had served before.
  server.keepAliveTimeout = 60_000;
  await new Promise<void>((done) => server.listen(port, 'localhost', done));
  return {
    ...state,
    url: `https://localhost:${(server.address() as AddressInfo).port}`,
    expireSessions: ({ refreshTokensToo = false } = {}) => expireSessions(state.sessions, refreshTokensToo),
    changeRole: (member, role, { refreshTokensToo }) => {
      member.role = role;
      expireSessions(state.sessions, refreshTokensToo, member);
    },
    backUp: () => backUp(state),
    beginGeneration: () => {
      business.generation = generateUuid();
      business.epoch = generateUuid();
    },
    close: () =>
      new Promise((done) => {
        server.closeAllConnections();
        server.close(() => done());
      }),
  };
}

function backUp({ business, journal }: ServerState): () => void {
  const rows = new Map([...business.rows].map(([table, records]) => [table, new Map(records)]));
  const changes = [...business.changes];
  const commands = [...journal];
  return () => {
    business.rows = rows;
    business.changes = changes;
    business.epoch = generateUuid();
    journal.clear();
    for (const [commandId, status] of commands) journal.set(commandId, status);
  };
}

async function answer(request: IncomingMessage, response: ServerResponse, state: ServerState): Promise<void> {
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin ?? '*');
  response.setHeader(
    'Access-Control-Allow-Headers',
    request.headers['access-control-request-headers'] ?? '*',
  );
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader('Access-Control-Max-Age', '600');
  response.setHeader('Access-Control-Expose-Headers', 'Retry-After');
  if (request.method === 'OPTIONS') return void response.writeHead(204).end();

  const { pathname } = new URL(request.url ?? '/', 'https://localhost');
  const body = await readBody(request);
  const fault = state.faults.strike(pathname);
  if (fault === 'cut') return void response.destroy();
  if (isRefusal(fault)) return send(response, { status: fault.status, reply: fault.body }, fault.headers);
  const headers = new Headers(request.headers as Record<string, string>);
  const path = pathname.split('/').slice(1);
  const outcome = handle(`${request.method} ${pathname}`, { ...state, body, headers, path });
  if (fault === 'lose-answer') return void response.destroy();
  if (fault === null) return send(response, outcome);
  await sendInHalves(response, outcome, fault);
}

interface Outcome {
  status: number;
  reply: unknown;
}

function send(response: ServerResponse, outcome: Outcome, headers: Record<string, string> = {}): void {
  response
    .writeHead(outcome.status, { 'Content-Type': contentType(outcome), ...headers })
    .end(bytesOf(outcome));
}

async function sendInHalves(
  response: ServerResponse,
  outcome: Outcome,
  fault: 'slow-body' | 'cut-body',
): Promise<void> {
  const bytes = bytesOf(outcome);
  const half = Math.floor(bytes.length / 2);
  response.writeHead(outcome.status, { 'Content-Type': contentType(outcome) }).write(bytes.subarray(0, half));
  await new Promise((done) => setTimeout(done, slowBodyMs));
  if (fault === 'slow-body') response.end(bytes.subarray(half));
  else response.destroy();
}

function contentType({ reply }: Outcome): string {
  return Buffer.isBuffer(reply) ? 'image/jpeg' : 'application/json';
}

function bytesOf({ reply }: Outcome): Buffer {
  return Buffer.isBuffer(reply) ? reply : Buffer.from(JSON.stringify(reply ?? {}));
}

async function readBody(request: IncomingMessage): Promise<Record<string, unknown>> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  const text = Buffer.concat(chunks).toString();
  return text ? (JSON.parse(text) as Record<string, unknown>) : {};
}

function handle(target: string, call: OpenCall): Outcome {
  try {
    const open = openRoutes[target];
    if (open) return { status: 200, reply: open(call) };
    const session = call.sessions.get((call.headers.get('Authorization') ?? '').replace('Bearer ', ''));
    if (!session?.member.isActive) throw sessionExpired();
    const pattern = Object.keys(routes).find((route) => matches(route, target)) ?? '';
    const handler = routes[pattern];
    if (!handler) throw new HttpError(404, 'Нет такого адреса.');
    checkRights(target, session.member.role);
    checkServerData(call);
    return { status: 200, reply: handler({ ...call, session }) };
  } catch (error) {
    if (!(error instanceof HttpError)) throw error;
    return { status: error.status, reply: { code: error.code, message: error.message } };
  }
}

function matches(route: string, target: string): boolean {
  const parts = target.split('/');
  const wanted = route.split('/');
  return (
    wanted.length === parts.length && wanted.every((part, index) => part === '*' || part === parts[index])
  );
}

function checkRights(target: string, role: UserRole): void {
  const isForOwners = / \/api\/business\/(users|stores)/.test(target);
  if (isForOwners && role !== 'owner') throw new HttpError(403, 'Это может только владелец.');
}

/** A phone that holds other data may only ask for a snapshot. */
function checkServerData({ business, headers, body, path }: OpenCall): void {
  if (path[1] !== 'sync' || body.snapshot === true) return;
  const generation = headers.get('X-Quillet-Business-Generation') ?? business.generation;
  const epoch = headers.get('X-Quillet-Database-Epoch') ?? business.epoch;
  if (generation !== business.generation) {
    throw new HttpError(409, 'Данные заменены.', syncGenerationChangedCode);
  }
  if (epoch !== business.epoch) {
    throw new HttpError(409, 'База восстановлена.', syncDatabaseEpochChangedCode);
  }
}
