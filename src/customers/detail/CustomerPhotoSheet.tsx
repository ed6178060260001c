/*
 * Shows the customer's photo in a sheet and lets it be picked, replaced or removed. Both kinds of
 * change go through one runner, which clears the last error, marks the action, does the work and
 * reports the resulting photo id to the parent. Success closes the sheet, while failure leaves it
 * open with a message in the footer. The picture itself is loaded separately by a hook that
 * depends on the customer and the photo id.
 */
import { useState } from 'react';
import type { Customer } from '../../domain/records/customers';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { TrashIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Spinner } from '../../ui/Spinner';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { CustomerPhotoPicker } from '../photos/CustomerPhotoPicker';
import { photoErrorText } from '../photos/photo-errors';
import { deleteCustomerPhoto, uploadCustomerPhoto } from '../photos/photo-requests';
import { translatePhotoText } from '../photos/photo-texts';
import { resizeCustomerPhoto } from '../photos/resize-photo';
import { useCustomerPhotoUrl } from '../photos/use-customer-photo-url';

interface CustomerPhotoSheetProps {
  customer: Customer;
  /** Null when there is none any more. */
  onChanged: (photoId: string | null) => void;
  onClose: () => void;
}

export function CustomerPhotoSheet({ customer, onChanged, onClose }: CustomerPhotoSheetProps) {
  const { locale } = useLocale();
  const t = useText(translatePhotoText);
  const toast = useToast();
  const { canCreateCustomers, canEditCustomers } = useCurrentCapabilities();
  // Tells which change is running, so that saving can replace the picker with a status line and
  // removing can mark its own button as busy. The lock on closing and picking comes from isRunning
  // instead.
  const [action, setAction] = useState<'saving' | 'removing' | null>(null);
  const [error, setError] = useState<string | null>(null);
  const { isRunning, run } = useSingleRun();
  // Replacing an existing photo takes the right to edit customers, while adding the first one
  // takes the right to create them. Someone with only the second right can add a photo but not
  // exchange it afterwards.
  const mayPick = customer.photoId ? canEditCustomers : canCreateCustomers;

  // The work must resolve to the photo id that holds afterwards, or to null when the photo is
  // gone, because that value goes straight to onChanged.
  const change = (kind: 'saving' | 'removing', work: () => Promise<string | null>) =>
    run(async () => {
      // A message from an earlier attempt is cleared before the new one starts, so it does not
      // stand beside the running action.
      setError(null);
      setAction(kind);
      try {
        // The parent hears of the change only after the work has succeeded, and before the sheet
        // closes. If the work rejects, the id, the toast and the closing are all skipped.
        onChanged(await work());
        toast.success(t(kind === 'saving' ? 'customers.photo.saved' : 'customers.photo.removed'));
        onClose();
      } catch (failure) {
        setError(photoErrorText(locale, failure));
      }
      // Reached after success and failure alike, since the catch does not throw again. Without it
      // a failed upload would leave the saving line in place of the picker.
      setAction(null);
    });
  // The picture is resized before it is sent. Both steps run inside the work, so an error in
  // either one ends up as the same kind of message in the footer.
  const save = (file: File) =>
    change('saving', async () => uploadCustomerPhoto(customer.id, await resizeCustomerPhoto(file)));
  const remove = () =>
    change('removing', async () => {
      // The null is returned only once the deletion has gone through; a rejected request keeps the
      // photo on the screen.
      await deleteCustomerPhoto(customer.id);
      return null;
    });

  return (
    <BottomSheet
      title={t('customers.photo.sheet.title')}
      description={customer.name}
      descriptionMode="visible"
      closeDisabled={isRunning}
      onClose={onClose}
      footer={
        <div className="grid gap-2">
          {error && <Alert>{error}</Alert>}
          {action === 'saving' ? (
            <p role="status" className="flex min-h-11 items-center justify-center gap-2">
              <Spinner />
              {t('customers.photo.saving')}
            </p>
          ) : mayPick ? (
            <CustomerPhotoPicker disabled={isRunning} onPick={save} />
          ) : (
            <p className="text-small text-ink-muted">{t('customers.photo.sheet.ownerOnly')}</p>
          )}
          {customer.photoId && canEditCustomers && (
            <Button
              look="text"
              isDanger
              icon={<TrashIcon className="size-5" />}
              disabled={action === 'saving'}
              busy={action === 'removing'}
              onClick={remove}
            >
              {t('customers.photo.remove')}
            </Button>
          )}
        </div>
      }
    >
      <div className="flex aspect-square items-center justify-center overflow-clip rounded-field bg-sunken text-ink-muted">
        <CustomerPhoto customer={customer} />
      </div>
    </BottomSheet>
  );
}

function CustomerPhoto({ customer: { id, photoId, name } }: { customer: Customer }) {
  const t = useText(translatePhotoText);
  const { url, failure } = useCustomerPhotoUrl(id, photoId);
  // The order of the checks matters. A url wins, then a missing photo id gives the empty text, and
  // only then does a null failure mean that loading is still going on. Testing failure first could
  // show a spinner for a customer who has no photo.
  if (url)
    return <img src={url} alt={t('customers.photo.open', { name })} className="size-full object-cover" />;
  if (!photoId) return t('customers.photo.sheet.empty');
  if (failure === null) return <Spinner />;
  return t(failure === 'offline' ? 'customers.photo.needsInternet' : 'customers.photo.loadFailed');
}
