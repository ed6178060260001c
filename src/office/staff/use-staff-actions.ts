import { useState } from 'react';
import type { StaffStoreSummary, StaffUser } from '../../domain/records/staff';
import {
  deactivateSeller,
  isServerRefusal,
  isTaken,
  moveSellerToStore,
  reactivateSeller,
  renameStaffMember,
  resetSellerPassword,
  updateStoreNameAndColor,
} from '../../sync/server/admin-calls';
import { useLocale } from '../../ui/LocaleProvider';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateBusinessUsersText } from './business-users-texts';
import type { NewSeller, startSellerCreation } from './seller-creation';
import {
  type FeedbackKey,
  type StaffFeedbackError,
  staffFeedbackText,
  toStaffFeedbackError,
} from './staff-feedback';
import type { StaffDirectory } from './use-staff-directory';

export type StaffAction =
  'create' | 'rename' | 'reset-password' | 'move' | 'deactivate' | 'reactivate' | 'store';

export type StaffActions = ReturnType<typeof useStaffActions>;

interface Step {
  name: StaffAction;
  /** Asks the server; what it answers with is shown at once. */
  request: () => Promise<void>;
  /** Left out where the sheet itself goes on to say it. */
  successKey?: FeedbackKey;
  /** The member's name as it was before. */
  memberName?: string;
  errorKey: FeedbackKey;
  /** Why it was refused, where the server's Russian words are not shown. */
  takenKey?: FeedbackKey;
}

/** What the owner does to people and stores. Each request takes effect when the server answers; nothing is queued. */
export function useStaffActions({ change, load }: StaffDirectory) {
  const { locale } = useLocale();
  const t = useText(translateBusinessUsersText);
  const toast = useToast();
  const running = useSingleRun();
  const [started, setStarted] = useState<StaffAction | null>(null);
  const [error, setError] = useState<StaffFeedbackError | null>(null);

  async function act({
    name,
    request,
    successKey,
    memberName = '',
    errorKey,
    takenKey = errorKey,
  }: Step): Promise<boolean> {
    let isDone = false;
    await running.run(async () => {
      setStarted(name);
      setError(null);
      try {
        await request();
      } catch (failure) {
        // The server may have done it all the same: whoever believes that it failed leaves a seller without his password.
        const refusedKey = isTaken(failure) ? takenKey : errorKey;
        const key = isServerRefusal(failure) ? refusedKey : 'mobileBusinessUsers.feedback.unanswered';
        // Who stands in the way may have come since the list was read.
        if (isTaken(failure)) void load();
        return setError(toStaffFeedbackError(failure, key));
      }
      isDone = true;
      if (successKey) toast.success(t(successKey, { name: memberName }));
      await load();
    });
    return isDone;
  }

  const patchMember = (membershipId: string, patch: (user: StaffUser) => Partial<StaffUser>) =>
    change((current) => ({
      ...current,
      users: current.users.map((user) =>
        user.membershipId === membershipId ? { ...user, updatedAt: Date.now(), ...patch(user) } : user,
      ),
    }));

  const assignTo = (storeId: string) => (user: StaffUser) => ({
    activeStoreAssignment: {
      id: user.activeStoreAssignment?.id ?? user.membershipId,
      storeId,
      updatedAt: Date.now(),
    },
  });

  return {
    busyAction: running.isRunning ? started : null,
    errorText: staffFeedbackText(error, locale),
    clearError: () => setError(null),

    /** Answers with the seller who exists now, or null. The sheet keeps the creation, and with it the password. */
    async createSeller(creation: ReturnType<typeof startSellerCreation>, seller: NewSeller) {
      let created: NewSeller | null = null;
      await act({
        name: 'create',
        request: async () => {
          created = await creation(seller);
        },
        errorKey: 'mobileBusinessUsers.feedback.createError',
        takenKey: 'mobileBusinessUsers.feedback.emailTaken',
      });
      return created as NewSeller | null;
    },

    rename: ({ membershipId }: StaffUser, displayName: string) =>
      act({
        name: 'rename',
        request: async () => {
          const profile = await renameStaffMember(membershipId, displayName);
          patchMember(profile.membershipId, () => ({
            displayName: profile.displayName,
            updatedAt: profile.updatedAt,
          }));
        },
        successKey: 'mobileBusinessUsers.feedback.renameSuccess',
        errorKey: 'mobileBusinessUsers.feedback.renameError',
      }),

    resetPassword: ({ membershipId }: StaffUser, password: string) =>
      act({
        name: 'reset-password',
        request: () => resetSellerPassword(membershipId, password),
        errorKey: 'mobileBusinessUsers.feedback.resetError',
      }),

    move: ({ membershipId, displayName }: StaffUser, storeId: string) =>
      act({
        name: 'move',
        request: async () => {
          await moveSellerToStore(membershipId, storeId);
          patchMember(membershipId, assignTo(storeId));
        },
        successKey: 'mobileBusinessUsers.feedback.storeMoveSuccess',
        memberName: displayName,
        errorKey: 'mobileBusinessUsers.feedback.storeMoveError',
      }),

    deactivate: ({ membershipId, displayName }: StaffUser) =>
      act({
        name: 'deactivate',
        request: async () => {
          await deactivateSeller(membershipId);
          patchMember(membershipId, () => ({ isActive: false }));
        },
        successKey: 'mobileBusinessUsers.feedback.deactivateSuccess',
        memberName: displayName,
        errorKey: 'mobileBusinessUsers.feedback.deactivateError',
      }),

    reactivate: ({ membershipId, displayName }: StaffUser, storeId: string) =>
      act({
        name: 'reactivate',
        request: async () => {
          await reactivateSeller(membershipId, storeId);
          patchMember(membershipId, (user) => ({ isActive: true, ...assignTo(storeId)(user) }));
        },
        successKey: 'mobileBusinessUsers.feedback.reactivateSuccess',
        memberName: displayName,
        errorKey: 'mobileBusinessUsers.feedback.reactivateError',
      }),

    updateStore: ({ id }: StaffStoreSummary, name: string, color: string | null) =>
      act({
        name: 'store',
        request: async () => {
          await updateStoreNameAndColor(id, name, color);
          change((current) => ({
            ...current,
            stores: current.stores.map((store) =>
              store.id === id ? { ...store, name, color, updatedAt: Date.now() } : store,
            ),
          }));
        },
        successKey: 'mobileBusinessUsers.feedback.storeUpdated',
        errorKey: 'mobileBusinessUsers.feedback.storeUpdateError',
      }),
  };
}
