import { createSeller, fetchBusinessUsers, isServerRefusal } from '../../sync/server/admin-calls';

export interface NewSeller {
  displayName: string;
  email: string;
  password: string;
  storeId: string;
}

interface Attempt {
  seller: NewSeller;
  membersBefore: ReadonlySet<string>;
}

/**
 * Creates sellers one after another, and answers with the one who exists now. When the server's answer gets lost, the
 * list of members tells whether he was created: his address can't be used again, and nobody else knows his password.
 */
export function startSellerCreation(): (seller: NewSeller) => Promise<NewSeller> {
  let unanswered: Attempt | null = null;

  async function create(seller: NewSeller): Promise<NewSeller> {
    if (unanswered && (await hasArrived(unanswered))) return unanswered.seller;
    // An older list may lack somebody who has this address already, and a password that is not his.
    const { users } = await fetchBusinessUsers();
    const attempt = { seller, membersBefore: new Set(users.map(({ membershipId }) => membershipId)) };
    try {
      const { displayName, email, password, storeId } = seller;
      await createSeller(displayName, email, password, storeId);
    } catch (error) {
      if (!isServerRefusal(error)) unanswered = attempt;
      // When a connection breaks, the browser may ask a second time by itself, and is told that the address is taken.
      if (!(await hasArrived(attempt).catch(() => false))) throw error;
    }
    return seller;
  }

  return create;
}

async function hasArrived({ seller, membersBefore }: Attempt): Promise<boolean> {
  const { users } = await fetchBusinessUsers();
  const address = seller.email.toLowerCase();
  const name = seller.displayName.trim();
  return users.some(
    ({ membershipId, email, displayName }) =>
      email?.toLowerCase() === address && displayName === name && !membersBefore.has(membershipId),
  );
}
