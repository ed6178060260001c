// The short notices on screen and their lifetimes. Every call takes effect at once, also several in one handler.
import type { ReactNode } from 'react';
import { triggerErrorHaptic, triggerSuccessHaptic } from './haptics';

export type ToastTone = 'success' | 'info' | 'error';

export interface ToastAction {
  label: string;
  onClick: () => void;
}

export interface ToastNotice {
  id: string;
  tone: ToastTone;
  title: ReactNode;
  description?: ReactNode;
  action?: ToastAction;
  durationMs: number;
  state: 'open' | 'closing';
}

export interface ToastOptions {
  /** A notice with the same id is replaced. */
  id?: string;
  /** 0 keeps the notice until it is dismissed. */
  durationMs?: number;
  description?: ReactNode;
  action?: ToastAction;
  haptic?: boolean;
}

export interface ToastList {
  current: () => readonly ToastNotice[];
  subscribe: (listener: () => void) => () => void;
  show: (tone: ToastTone, title: ReactNode, options?: ToastOptions) => string;
  dismiss: (id: string) => void;
  stopTimers: () => void;
}

const maxOpen = 2;
const lifetimeMs: Record<ToastTone, number> = { success: 3200, info: 3600, error: 5200 };
const lifetimeWithActionMs = 6000;
const removalDelayMs = 160;

export function createToastList(): ToastList {
  let notices: readonly ToastNotice[] = [];
  const listeners = new Set<() => void>();
  const timers = new Map<string, ReturnType<typeof setTimeout>>();

  function update(next: readonly ToastNotice[]) {
    notices = next;
    for (const listener of listeners) listener();
  }

  function restartTimer(id: string, delayMs: number, work: () => void) {
    clearTimeout(timers.get(id));
    timers.set(id, setTimeout(work, delayMs));
  }

  function remove(id: string) {
    clearTimeout(timers.get(id));
    timers.delete(id);
    update(notices.filter((notice) => notice.id !== id));
  }

  function dismiss(id: string) {
    if (!notices.some((notice) => notice.id === id && notice.state === 'open')) return;
    update(notices.map((notice) => (notice.id === id ? { ...notice, state: 'closing' } : notice)));
    restartTimer(id, removalDelayMs, () => remove(id));
  }

  function show(tone: ToastTone, title: ReactNode, options: ToastOptions = {}): string {
    const { id = newToastId(), description, action, haptic = true } = options;
    const durationMs = options.durationMs ?? (action ? lifetimeWithActionMs : lifetimeMs[tone]);
    remove(id);
    const open = notices.filter((notice) => notice.state === 'open');
    for (const notice of open.slice(0, Math.max(open.length - (maxOpen - 1), 0))) dismiss(notice.id);
    update([...notices, { id, tone, title, description, action, durationMs, state: 'open' }]);
    if (durationMs > 0 && Number.isFinite(durationMs)) restartTimer(id, durationMs, () => dismiss(id));
    if (haptic && tone === 'success') triggerSuccessHaptic();
    if (haptic && tone === 'error') triggerErrorHaptic();
    return id;
  }

  return {
    current: () => notices,
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    show,
    dismiss,
    stopTimers: () => {
      for (const timer of timers.values()) clearTimeout(timer);
      timers.clear();
    },
  };
}

/** Pages without a secure address have no random UUIDs. */
function newToastId(): string {
  const { crypto } = globalThis;
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const [random = 0] = crypto.getRandomValues(new Uint32Array(1));
  return `toast-${Date.now()}-${random.toString(16)}`;
}
