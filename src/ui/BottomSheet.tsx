// The one modal surface: forms, pickers, confirmations and details rise in it from the lower edge.
// The owner shows it by rendering it and removes it when `onClose` is called.
import {
  type CSSProperties,
  createContext,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { focusWithoutScroll, isUsableFocusTarget, trapTab } from './focus';
import { IconButton } from './IconButton';
import { CloseIcon, InfoIcon } from './icons';
import { heightNeededBy, isTextField, keepInView } from './keep-in-view';
import { useLocale } from './LocaleProvider';
import { lockBodyScroll, unlockBodyScroll } from './scroll-lock';
import {
  currentOpener,
  keepFocusInside,
  markStackedSheetsInert,
  rememberOpener,
  returnFocus,
} from './sheet-stack';
import { classNames } from './styles';
import { isTyping } from './use-is-typing';
import { useGivesWay } from './use-room-for-typing';
import { useSheetDrag } from './use-sheet-drag';
import { lowWindow, readVisibleArea, useVisualViewport } from './use-visual-viewport';

const closeAnimationMs = 220;
/** Over the sheet, in px. */
const narrowGap = 8;

/** What scrolls in the sheet around; null on a page. */
export const sheetBodyContext = createContext<RefObject<HTMLElement | null> | null>(null);

export interface BottomSheetProps {
  title: ReactNode;
  description?: ReactNode;
  /** "adaptive" hides the description behind an info button on phones. */
  descriptionMode?: 'adaptive' | 'visible';
  children?: ReactNode;
  /** Stays under the body. Buttons share the width; anything else takes the room they leave. */
  footer?: ReactNode;
  fullScreen?: boolean;
  compact?: boolean;
  headerAction?: ReactNode;
  customHeader?: ReactNode;
  closeDisabled?: boolean;
  closeLabel?: string;
  showDescriptionLabel?: string;
  hideDescriptionLabel?: string;
  initialFocusRef?: RefObject<HTMLElement | null>;
  /** "Back" and Escape first go a step back inside the sheet; answers whether there was one. */
  onStepBack?: () => boolean;
  /** Answering false keeps the sheet open. */
  onBeforeClose?: () => unknown;
  onClose: () => void;
}

export function BottomSheet({
  title,
  description,
  descriptionMode = 'adaptive',
  children,
  footer,
  fullScreen = false,
  compact = false,
  headerAction,
  customHeader,
  closeDisabled = false,
  closeLabel,
  showDescriptionLabel,
  hideDescriptionLabel,
  initialFocusRef,
  onStepBack,
  onBeforeClose,
  onClose,
}: BottomSheetProps) {
  const { t } = useLocale();
  const viewport = useVisualViewport();
  const [phase, setPhase] = useState<'entering' | 'open' | 'closing'>('entering');
  const [isDescriptionOpen, setDescriptionOpen] = useState(false);
  const [opener] = useState(currentOpener);
  const isClosingRef = useRef(false);
  const sheetRef = useRef<HTMLDivElement>(null);
  const bodyRef = useRef<HTMLDivElement>(null);
  const footerRef = useRef<HTMLDivElement>(null);
  const cancelKeepInViewRef = useRef<(() => void) | null>(null);
  const headingId = useId();
  const descriptionId = useId();

  /** Some fields save what was typed when they are left; a key or "back" takes them away without leaving them. */
  function leaveField() {
    const focused = document.activeElement;
    if (isTextField(focused) && sheetRef.current?.contains(focused)) focused.blur();
  }

  function requestClose(): boolean {
    if (isClosingRef.current || closeDisabled || onBeforeClose?.() === false) return false;
    isClosingRef.current = true;
    leaveField();
    setPhase('closing');
    return true;
  }

  const drag = useSheetDrag({ sheetRef, isClosing: () => isClosingRef.current, requestClose });

  const reportClosed = useEffectEvent(() => onClose());
  useEffect(() => {
    if (phase !== 'closing') return;
    const timer = window.setTimeout(reportClosed, closeAnimationMs);
    return () => window.clearTimeout(timer);
  }, [phase]);

  const onOpen = useEffectEvent((sheet: HTMLElement) => {
    const wanted = initialFocusRef?.current;
    focusWithoutScroll(isUsableFocusTarget(wanted) && sheet.contains(wanted) ? wanted : sheet);
  });
  useLayoutEffect(() => {
    const sheet = sheetRef.current;
    if (sheet === null) return;
    const frame = requestAnimationFrame(() => setPhase((now) => (now === 'entering' ? 'open' : now)));
    lockBodyScroll();
    markStackedSheetsInert();
    rememberOpener(sheet, opener);
    onOpen(sheet);
    const stopKeepingFocus = keepFocusInside(sheet);
    return () => {
      cancelAnimationFrame(frame);
      stopKeepingFocus();
      cancelKeepInViewRef.current?.();
      unlockBodyScroll();
      // The overlay leaves the document only after this cleanup.
      queueMicrotask(() => {
        markStackedSheetsInert();
        if (!sheet.isConnected) returnFocus(sheet);
      });
    };
  }, [opener]);

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const sheet = sheetRef.current;
    if (sheet === null || sheet.closest('[inert]') !== null) return;
    // A control that vanishes while focused drops the focus on the body; the keys are still the sheet's.
    const isOurs =
      event.target === document.body || (event.target instanceof Node && sheet.contains(event.target));
    if (!isOurs) return;
    if (event.key === 'Escape') {
      event.preventDefault();
      if (onStepBack?.()) leaveField();
      else requestClose();
    } else if (event.key === 'Tab') {
      trapTab(event, sheet);
    }
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    document.addEventListener('keydown', listener);
    return () => document.removeEventListener('keydown', listener);
  }, []);

  function keepFieldInView() {
    cancelKeepInViewRef.current?.();
    const body = bodyRef.current;
    const field = document.activeElement;
    // Whoever tapped an option has seen it; whoever came by Tab has not.
    if (!body?.contains(field) || !isTextField(field) || !field.matches(':focus-visible')) return;
    cancelKeepInViewRef.current = keepInView(body, field);
  }
  const onViewportChange = useEffectEvent(keepFieldInView);
  /** What is typed, or found, may need the room that the buttons take. */
  const isFooterAway = useGivesWay(footerRef, (footerHeight, field) => {
    const body = bodyRef.current;
    if (!body?.contains(field)) return false;
    return readVisibleArea().height - narrowGap - body.offsetTop - footerHeight < heightNeededBy(field);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the new room is the reason to look again
  useEffect(() => onViewportChange(), [viewport, isFooterAway]);

  const isShown = phase === 'open';
  // Over an open keyboard no sheet has room to leave.
  const isLow = viewport.height < lowWindow;
  const overlayStyle: CSSProperties & Record<`--${string}`, string> = {
    top: viewport.top,
    height: viewport.height,
    '--sheet-viewport': `${viewport.height}px`,
    '--sheet-gap': `${fullScreen && !isLow ? 84 : narrowGap}px`,
  };

  const descriptionView = description && (
    <div
      id={descriptionId}
      data-mobile-sheet-description=""
      className={classNames(
        'text-small text-ink-muted',
        descriptionMode === 'visible' && '-mt-1 pb-2',
        descriptionMode === 'adaptive' && 'pr-3 pb-1',
        descriptionMode === 'adaptive' && !isDescriptionOpen && 'hidden sm:block',
      )}
    >
      {description}
    </div>
  );

  return createPortal(
    <div
      data-mobile-sheet-overlay=""
      style={overlayStyle}
      className={classNames(
        'fixed inset-x-0 z-50 flex flex-col items-center justify-end roomy:justify-center',
        'pt-(--sheet-gap) roomy:pt-0',
        '[--sheet-room:calc(var(--sheet-viewport)-var(--sheet-gap))] sm:[--sheet-room:calc(var(--sheet-viewport)-var(--sheet-gap)-1rem)]',
      )}
    >
      <button
        type="button"
        tabIndex={-1}
        aria-hidden="true"
        disabled={closeDisabled}
        onClick={requestClose}
        className={classNames(
          'absolute inset-0 bg-scrim backdrop-blur-[2px] transition-opacity',
          isShown ? 'opacity-100 duration-slow' : 'opacity-0 duration-base',
        )}
      />
      <div
        ref={sheetRef}
        role="dialog"
        aria-modal="true"
        aria-labelledby={headingId}
        aria-describedby={description && !customHeader ? descriptionId : undefined}
        tabIndex={-1}
        onFocus={(event) => {
          keepFieldInView();
          if (isTyping() && event.currentTarget.contains(event.target)) setDescriptionOpen(false);
        }}
        className={classNames(
          'relative flex w-full flex-col overflow-clip rounded-t-sheet bg-surface outline-none roomy:rounded-sheet',
          'transition-[translate,opacity]',
          isShown ? 'duration-slow' : 'translate-y-full opacity-0 duration-base',
          fullScreen && 'h-(--sheet-room) roomy:max-w-[64rem]',
          !fullScreen && (compact ? 'sm:max-w-[36rem]' : 'roomy:max-w-[42rem]'),
          !fullScreen &&
            (compact && !isLow
              ? 'max-h-[min(var(--sheet-viewport)*0.82,var(--sheet-room))]'
              : 'max-h-(--sheet-room)'),
          // What a search finds must not move its field with every letter.
          !fullScreen && 'has-[[type=search]:not(:placeholder-shown)]:h-full',
        )}
      >
        {customHeader ? (
          <div id={headingId} {...drag} className="shrink-0 touch-none">
            {customHeader}
          </div>
        ) : (
          <div {...drag} className="relative shrink-0 touch-none pt-4 pr-1 pb-1 pl-4 select-none">
            <span
              aria-hidden="true"
              className="absolute top-[8px] left-1/2 h-[4px] w-[36px] -translate-x-1/2 rounded-full bg-line-strong roomy:hidden"
            />
            {/* A title whose longest word finds no room beside the buttons goes under them. */}
            <div className="flex flex-wrap-reverse items-end">
              <h2 id={headingId} className="w-min min-w-0 grow py-2 text-title">
                {title}
              </h2>
              <div className="ml-auto flex items-center">
                {description && descriptionMode === 'adaptive' && (
                  <IconButton
                    label={
                      isDescriptionOpen
                        ? (hideDescriptionLabel ?? t('modal.description.hide'))
                        : (showDescriptionLabel ?? t('modal.description.show'))
                    }
                    aria-controls={descriptionId}
                    aria-expanded={isDescriptionOpen}
                    onClick={() => setDescriptionOpen(!isDescriptionOpen)}
                    className="text-ink-muted sm:hidden"
                  >
                    <InfoIcon className="size-5" />
                  </IconButton>
                )}
                {headerAction}
                <IconButton
                  label={closeLabel ?? t('modal.action.close')}
                  disabled={closeDisabled}
                  onClick={requestClose}
                >
                  <CloseIcon className="size-5.5" />
                </IconButton>
              </div>
            </div>
            {descriptionMode === 'adaptive' && descriptionView}
          </div>
        )}
        <div
          ref={bodyRef}
          data-mobile-sheet-scroll=""
          className={classNames(
            'focus-inside min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 [--kept-height:0px]',
            footer ? 'pb-4' : 'pb-[calc(16px+env(safe-area-inset-bottom))]',
          )}
        >
          {/* It scrolls away: with large text it would leave the form no room. */}
          {descriptionMode === 'visible' && !customHeader && descriptionView}
          {/* A row that the keyboard leads to does not stay under the search, which is stuck over the list. */}
          <div className="min-h-(--kept-height) [&>.sticky~*_button]:scroll-mt-24">
            <sheetBodyContext.Provider value={bodyRef}>{children}</sheetBodyContext.Provider>
          </div>
        </div>
        {footer && (
          <div
            ref={footerRef}
            className={classNames(
              'flex shrink-0 flex-wrap items-center gap-2 border-t border-line px-4 pt-3 pb-[calc(12px+env(safe-area-inset-bottom))] *:grow [&>:not(button)]:grow-[99]',
              isFooterAway && 'hidden!',
            )}
          >
            {footer}
          </div>
        )}
      </div>
    </div>,
    document.body,
  );
}
