import type { UiLocale } from '../../domain/text/translate';
import { translatePhotoText } from './photo-texts';

export type CustomerPhotoErrorKind = 'offline' | 'not-synced' | 'forbidden' | 'invalid' | 'failed';

export class CustomerPhotoError extends Error {
  override readonly name = 'CustomerPhotoError';

  readonly kind: CustomerPhotoErrorKind;

  constructor(kind: CustomerPhotoErrorKind) {
    super(`Customer photo request failed: ${kind}`);
    this.kind = kind;
  }
}

export function photoErrorKindOf(error: unknown): CustomerPhotoErrorKind {
  return error instanceof CustomerPhotoError ? error.kind : 'failed';
}

const photoErrorMessageKeys = {
  offline: 'customers.photo.error.offline',
  'not-synced': 'customers.photo.error.notSynced',
  forbidden: 'customers.photo.error.forbidden',
  invalid: 'customers.photo.error.invalid',
  failed: 'customers.photo.error.failed',
} as const satisfies Record<CustomerPhotoErrorKind, string>;

export function photoErrorText(locale: UiLocale, error: unknown): string {
  return translatePhotoText(locale, photoErrorMessageKeys[photoErrorKindOf(error)]);
}
