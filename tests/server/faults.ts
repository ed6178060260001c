export type Fault =
  /** The connection breaks before the server has read anything. */
  | 'cut'
  /** The server does what it was asked, and the answer is lost. */
  | 'lose-answer'
  /** The second half of the answer comes late, or never. */
  | 'slow-body'
  | 'cut-body'
  | Refusal;

interface Refusal {
  status: number;
  body?: object;
  headers?: Record<string, string>;
}

export function isRefusal(fault: Fault | null): fault is Refusal {
  return typeof fault === 'object' && fault !== null;
}

export interface Faults {
  /** The next request to an address that begins so is struck; faults of one address queue up. */
  next: (path: string, ...faults: Fault[]) => void;
  /** Any request may be struck, as the function decides. */
  whenever: (choose: ((path: string) => Fault | null) | null) => void;
  /** While it is set, it strikes every request that nothing else strikes. */
  lasting: Fault | null;
  clockAheadMs: number;
  strike: (path: string) => Fault | null;
}

export function createFaults(): Faults {
  const waiting: { path: string; fault: Fault }[] = [];
  let choose: ((path: string) => Fault | null) | null = null;
  const faults: Faults = {
    lasting: null,
    clockAheadMs: 0,
    next: (path, ...faults) => waiting.push(...faults.map((fault) => ({ path, fault }))),
    whenever: (chooser) => {
      choose = chooser;
    },
    strike: (path) => {
      const index = waiting.findIndex((row) => path.startsWith(row.path));
      const fault = index >= 0 ? waiting.splice(index, 1)[0]?.fault : choose?.(path);
      return fault ?? faults.lasting;
    },
  };
  return faults;
}
