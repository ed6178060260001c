import type { ChangeRecord, SyncedTable } from '../domain/commands/change-records';
import type { PullResponse, PushCommandResult } from '../domain/commands/wire';
import { testNow, testStore } from '../store/test-device';
import { answerRequests, type SentRequest } from './test-network';

export function upsert(table: SyncedTable, row: { id: string }): ChangeRecord {
  return { version: 1, table, recordId: row.id, operation: 'upsert', payload: row, changedAt: testNow };
}

/** The last page of a pull; as the only page of a snapshot it holds the business's store. */
export function pullPage(fields: Partial<PullResponse> = {}): PullResponse {
  return { changes: [upsert('stores', testStore())], latestCursor: 9, cacheShapeVersion: 7, ...fields };
}

type Answer = Response | PullResponse;

interface TestServer {
  login?: () => Response;
  pull?: (request: SentRequest) => Answer;
  /** What the server says of a command, all of which it takes by default; null says nothing, a response fails the push. */
  push?: (commandId: string) => Partial<PushCommandResult> | Response | null;
  /** What its journal says of a command that a push did not settle. */
  journal?: (commandId: string) => Response;
}

export function serve({
  login,
  pull = () => pullPage(),
  push = () => ({}),
  journal = () => new Response(null, { status: 404 }),
}: TestServer = {}): SentRequest[] {
  return answerRequests((request) => {
    if (request.path.startsWith('/api/sync/pull')) {
      const answer = pull(request);
      return answer instanceof Response ? answer : Response.json(answer);
    }
    if (login && request.path === '/api/auth/login') return login();
    const [, askedId] = /^\/api\/sync\/commands\/(.+)\/status$/.exec(request.path) ?? [];
    if (askedId) return journal(askedId);
    if (request.path !== '/api/sync/push') return new Response(null, { status: 404 });
    const results: PushCommandResult[] = [];
    for (const commandId of pushedIds(request)) {
      const result = push(commandId);
      if (result instanceof Response) return result;
      if (result) {
        results.push({ commandId, status: 'applied', errorCode: null, errorMessage: null, ...result });
      }
    }
    return Response.json({ results, latestCursor: 9 });
  });
}

export function pushedIds({ body }: SentRequest): string[] {
  return (body as { commands: { commandId: string }[] }).commands.map(({ commandId }) => commandId);
}

export function pullsIn(sent: readonly SentRequest[]): SentRequest[] {
  return sent.filter(({ path }) => path.startsWith('/api/sync/pull'));
}

export function pushesIn(sent: readonly SentRequest[]): string[][] {
  return sent.filter(({ path }) => path === '/api/sync/push').map(pushedIds);
}

export function refusal(status: number, code?: string): Response {
  return Response.json({ code }, { status });
}
