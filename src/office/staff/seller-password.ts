import { newPasswordMinLength } from '../../session/account/PasswordField';

export const sellerPasswordMinLength = newPasswordMinLength;

/** A first password that can be read out: the seller chooses his own when he signs in. */
export function generateSellerPassword(): string {
  const digits = Array.from(crypto.getRandomValues(new Uint8Array(6)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  );
  return `Seller-${digits.join('')}`;
}
