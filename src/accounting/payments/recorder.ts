import type { Payment } from '../../domain/records/payments';
import type { SessionUser } from '../../domain/records/session';

export type RecorderFields = Required<
  Pick<Payment, 'recordedByUserId' | 'recordedByMembershipId' | 'recordedByUsername' | 'recordedByRole'>
>;

/** Who took or handed out the money; payments of the demo name nobody. */
export function recorderFieldsOf(user: SessionUser): RecorderFields {
  return {
    recordedByUserId: user.id,
    recordedByMembershipId: user.membershipId ?? null,
    recordedByUsername: user.username,
    recordedByRole: user.role,
  };
}
