import { useState } from 'react';
import { useNavigate } from 'react-router';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { computeCurrentStoreContext } from '../../store/store-context';
import { isInCurrentStore } from '../../store/store-scope';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { awaitsGround, needsDecision } from '../../sync/queue/mutations';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { useLocale } from '../../ui/LocaleProvider';
import { useIsAnySheetOpen } from '../../ui/scroll-lock';
import { useToast } from '../../ui/toasts';
import { askForForm } from '../../ui/use-asked-form';
import { useIsTyping } from '../../ui/use-is-typing';
import { useLatest } from '../../ui/use-latest';
import { useStateUntil } from '../../ui/use-state-until';
import { useText } from '../../ui/use-text';
import type { FormPlace } from '../../ui/use-unsaved-form';
import { isKeptShut, useRecovery } from './use-recovery';
import { useReports } from './use-reports';
import { useSyncIssues } from './use-sync-issues';

export function useSyncSheet(path: string, storeName: string | null) {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
  const toast = useToast();
  const navigate = useNavigate();
  const { remoteEnabled, syncState } = useSyncContext();
  const { isOwner } = useCurrentCapabilities();
  const [isOpen, setOpen] = useStateUntil(path, false);
  const [announcedId, setAnnouncedId] = useState<string | null>(null);
  const issues = useSyncIssues({ locale, syncState, includePendingChanges: isOpen });
  const isShown = useLatest(isOpen);
  const recovery = useRecovery({
    path,
    isOwner,
    onAlreadySettled: closeWhenAllIsDecided,
    onReturned: leadToForm,
    onReopened: leadToCart,
  });
  const reports = useReports(path, issues, storeName);

  // A refused command must not go unnoticed: the sheet opens by itself, once for each.
  const newestFailedId = issues.failed.find((mutation) => !awaitsGround(mutation))?.id;
  const isUnnoticed = remoteEnabled && newestFailedId !== undefined && newestFailedId !== announcedId;
  // It pushes no other sheet aside, and nobody who is typing.
  const isAnySheetOpen = useIsAnySheetOpen(isUnnoticed);
  const isTyping = useIsTyping(isUnnoticed);
  if (isUnnoticed && (isOpen || !(isAnySheetOpen || isTyping))) {
    setAnnouncedId(newestFailedId);
    setOpen(true);
  }

  async function closeWhenAllIsDecided() {
    if (!(await loadUnresolvedMutations()).some(needsDecision)) setOpen(false);
  }

  /** Unless he has gone on to something else, or its records still wait for another decision. */
  async function leadToForm(form: FormPlace) {
    if ((await isKeptShut(form)) || !isShown.current) {
      toast.info(text('appShell.sync.recovery.keptInForm'));
      return;
    }
    setOpen(false);
    navigate(form.path, { state: askForForm(form.name) });
  }

  async function leadToCart(cart: SaleDraft) {
    if (!isInCurrentStore(cart, await computeCurrentStoreContext())) {
      toast.info(text('appShell.sync.recovery.keptInStore'));
    } else if (isShown.current) {
      setOpen(false);
      navigate('/sales/new', { state: askForForm(cart.id) });
    } else {
      toast.info(text('appShell.sync.recovery.keptInCart'));
    }
  }

  return {
    isOpen: isOpen && remoteEnabled,
    issues,
    recovery,
    reports,
    open: () => setOpen(true),
    close: () => setOpen(false),
  };
}

export type SyncSheetState = ReturnType<typeof useSyncSheet>;
