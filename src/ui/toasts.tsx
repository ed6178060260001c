// Short notices over the page that tell how an action went. Screens call `useToast().success(…)`.

import { CircleAlert, CircleCheck, Info } from 'lucide-react';
import {
  createContext,
  type PointerEvent,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { createPortal } from 'react-dom';
import { keepDigitGroupsTogether } from '../domain/format/money';
import { translateShellText } from '../domain/text/shell-texts';
import { useOptionalLocale } from './LocaleProvider';
import { classNames } from './styles';
import {
  createToastList,
  type ToastList,
  type ToastNotice,
  type ToastOptions,
  type ToastTone,
} from './toast-list';

type ShowWithTone = (title: ReactNode, options?: ToastOptions) => string;

export interface ToastInterface {
  show: (tone: ToastTone, title: ReactNode, options?: ToastOptions) => string;
  success: ShowWithTone;
  info: ShowWithTone;
  error: ShowWithTone;
  dismiss: (id: string) => void;
}

const silent: ToastInterface = {
  show: () => '',
  success: () => '',
  info: () => '',
  error: () => '',
  dismiss: () => undefined,
};

export const toastContext = createContext<ToastInterface>(silent);

/** Outside a provider the notices go nowhere. */
export function useToast(): ToastInterface {
  return useContext(toastContext);
}

export function ToastProvider({ children }: { children: ReactNode }) {
  const [list] = useState(createToastList);
  useEffect(() => list.stopTimers, [list]);
  const toast = useMemo<ToastInterface>(
    () => ({
      show: list.show,
      success: (title, options) => list.show('success', title, options),
      info: (title, options) => list.show('info', title, options),
      error: (title, options) => list.show('error', title, options),
      dismiss: list.dismiss,
    }),
    [list],
  );
  return (
    <toastContext.Provider value={toast}>
      {children}
      {createPortal(<ToastArea list={list} />, document.body)}
    </toastContext.Provider>
  );
}

function ToastArea({ list }: { list: ToastList }) {
  const notices = useSyncExternalStore(list.subscribe, list.current);
  const locale = useOptionalLocale()?.locale ?? 'ru';
  return (
    <section
      data-toasts=""
      aria-live="polite"
      aria-relevant="additions"
      aria-label={translateShellText(locale, 'feedback.regionLabel')}
      className="pointer-events-none fixed inset-x-0 bottom-(--toast-bottom) low:top-[calc(8px+env(safe-area-inset-top))] low:bottom-auto z-60 flex flex-col items-center gap-2 px-3 sm:items-end sm:px-5"
    >
      {notices.map((notice) => (
        <Toast key={notice.id} notice={notice} onDismiss={() => list.dismiss(notice.id)} />
      ))}
    </section>
  );
}

export const toastStyle =
  'flex min-h-13 animate-toast-in items-center gap-3 rounded-toast bg-toast px-4 py-2 text-on-toast shadow-toast';

/**
 * Tells that it is done, for as long as its screen shows it. Taps go through it to what stands below. On a phone it
 * hangs under the header: what the next customer begins with is further down.
 */
export function DoneNotice({ children }: { children: string }) {
  return (
    <div
      data-toasts=""
      className="pointer-events-none fixed inset-x-0 z-30 px-3 max-sm:top-[calc(64px+env(safe-area-inset-top))] sm:bottom-(--toast-bottom) sm:px-5"
    >
      <div role="status" className={classNames(toastStyle, 'ml-auto max-w-[28rem]')}>
        {toneIcons.success}
        <div className="min-w-0 flex-1 py-1">{keepDigitGroupsTogether(children)}</div>
      </div>
    </div>
  );
}

const toneIcons = {
  success: <CircleCheck className="size-6 text-toast-success" />,
  info: <Info className="size-6 text-toast-info" />,
  error: <CircleAlert className="size-6 text-toast-error" />,
};

interface ToastProps {
  notice: ToastNotice;
  onDismiss: () => void;
}

function Toast({ notice, onDismiss }: ToastProps) {
  const { tone, title, description, action } = notice;
  const isClosing = notice.state === 'closing';
  const swipe = useSwipeAway({ isClosing, onDismiss });
  return (
    <div
      {...swipe}
      role={tone === 'error' ? 'alert' : 'status'}
      className={classNames(
        toastStyle,
        'w-full max-w-[28rem] touch-none transition-[opacity,translate] select-none',
        isClosing ? 'translate-y-2 opacity-0' : 'pointer-events-auto',
      )}
    >
      {toneIcons[tone]}
      <div className="min-w-0 flex-1 py-1">
        <div className={classNames('font-semibold', action && tone !== 'error' && 'truncate')}>
          {typeof title === 'string' ? keepDigitGroupsTogether(title) : title}
        </div>
        {description && <div className="text-small">{description}</div>}
      </div>
      {action && (
        <button
          type="button"
          onClick={() => {
            onDismiss();
            action.onClick();
          }}
          className="-my-1 min-h-11 shrink-0 rounded-full px-2 -mr-2 font-semibold text-toast-action outline-on-toast transition-[scale] active:scale-[0.97]"
        >
          {action.label}
        </button>
      )}
    </div>
  );
}

const swipeStart = 4;
const farSideways = 72;
const farDown = 40;

interface Swipe {
  pointerId: number;
  startX: number;
  startY: number;
  sideways: number;
  down: number;
  moved: boolean;
}

/** A notice follows the finger; a tap, or a swipe sideways or down, sends it away. */
function useSwipeAway({ isClosing, onDismiss }: { isClosing: boolean; onDismiss: () => void }) {
  const swipeRef = useRef<Swipe | null>(null);

  function start(event: PointerEvent<HTMLElement>) {
    const isOnButton = event.target instanceof Element && event.target.closest('button') !== null;
    if (event.button !== 0 || !event.isPrimary || isClosing || isOnButton) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    const { pointerId, clientX, clientY } = event;
    swipeRef.current = { pointerId, startX: clientX, startY: clientY, sideways: 0, down: 0, moved: false };
  }

  function move(event: PointerEvent<HTMLElement>) {
    const swipe = swipeRef.current;
    if (swipe?.pointerId !== event.pointerId) return;
    swipe.sideways = event.clientX - swipe.startX;
    swipe.down = Math.max(event.clientY - swipe.startY, 0);
    const distance = Math.max(Math.abs(swipe.sideways), swipe.down);
    swipe.moved ||= distance >= swipeStart;
    if (!swipe.moved) return;
    const { style } = event.currentTarget;
    style.animation = 'none';
    style.transition = 'none';
    style.translate = `${swipe.sideways}px ${swipe.down}px`;
    style.opacity = String(Math.max(1 - distance / 160, 0.35));
  }

  function end(event: PointerEvent<HTMLElement>) {
    const swipe = swipeRef.current;
    if (swipe?.pointerId !== event.pointerId) return;
    swipeRef.current = null;
    if (event.currentTarget.hasPointerCapture(event.pointerId)) {
      event.currentTarget.releasePointerCapture(event.pointerId);
    }
    const { style } = event.currentTarget;
    style.transition = '';
    style.opacity = '';
    const isFarEnough = Math.abs(swipe.sideways) > farSideways || swipe.down > farDown;
    const isTap = !swipe.moved && event.type === 'pointerup';
    if (isTap || (swipe.moved && isFarEnough)) onDismiss();
    else style.translate = '';
  }

  return { onPointerDown: start, onPointerMove: move, onPointerUp: end, onPointerCancel: end };
}
