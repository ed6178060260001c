import { useLocale } from '../../ui/LocaleProvider';
import { useToast } from '../../ui/toasts';
import { photoErrorKindOf } from './photo-errors';
import { uploadCustomerPhoto } from './photo-requests';
import { translatePhotoText } from './photo-texts';
import { resizeCustomerPhoto } from './resize-photo';

/** Sends the photo of a customer who has just been saved, while the user goes on; he only hears of it when it fails. */
export function useNewCustomerPhotoUploader(): (customerId: string, photo: Blob) => void {
  const { locale } = useLocale();
  const toast = useToast();
  return (customerId, photo) => {
    prepared(photo)
      .then((jpeg) => uploadCustomerPhoto(customerId, jpeg))
      .catch((error: unknown) => {
        const isUnreached = ['offline', 'not-synced'].includes(photoErrorKindOf(error));
        toast.error(translatePhotoText(locale, 'customers.photo.afterCreate.title'), {
          description: translatePhotoText(
            locale,
            `customers.photo.afterCreate.${isUnreached ? 'offline' : 'failed'}`,
          ),
        });
      });
  };
}

/** Whoever saves at once is quicker than the form, which then still holds the file as it was picked. */
async function prepared(photo: Blob): Promise<Blob> {
  return photo instanceof File ? resizeCustomerPhoto(photo) : photo;
}
