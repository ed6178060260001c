import { useEffect, useRef, useState } from 'react';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { Avatar } from '../../ui/Avatar';
import { Button } from '../../ui/Button';
import { CameraIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Spinner } from '../../ui/Spinner';
import { fieldLabelStyle } from '../../ui/styles';
import { useLatest } from '../../ui/use-latest';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { CustomerPhotoPicker } from './CustomerPhotoPicker';
import { photoErrorText } from './photo-errors';
import { translatePhotoText } from './photo-texts';
import { resizeCustomerPhoto } from './resize-photo';

export interface CustomerPhotoFieldProps {
  /** A JPEG that is ready to be sent; the file as it was picked while that is being made of it. */
  photo: Blob | null;
  disabled: boolean;
  onChange: (photo: Blob | null) => void;
}

/** The photo of a customer who is being entered; it goes to the server once he is saved, so without one there is no field. */
export function CustomerPhotoField(props: CustomerPhotoFieldProps) {
  return isRemoteSyncEnabled() ? <PhotoField {...props} /> : null;
}

function PhotoField({ photo, disabled, onChange }: CustomerPhotoFieldProps) {
  const { locale } = useLocale();
  const text = useText(translatePhotoText);
  const [error, setError] = useState<string | null>(null);
  const { isRunning, run } = useSingleRun();
  const url = useBlobUrl(photo);
  const isHeld = disabled || isRunning;
  const fieldRef = useRef<HTMLFieldSetElement>(null);
  const hand = useLatest(onChange);

  // A cheap phone prepares a photo for a second, in which the form is filled in, or saved and gone.
  const pick = (file: File) =>
    run(async () => {
      setError(null);
      hand.current(file);
      const prepared = await resizeCustomerPhoto(file).catch((failure: unknown) => {
        setError(photoErrorText(locale, failure));
        return photo;
      });
      if (fieldRef.current !== null) hand.current(prepared);
    });

  return (
    <fieldset ref={fieldRef} aria-busy={isRunning || undefined}>
      <legend className={fieldLabelStyle}>{text('customers.photo.field')}</legend>
      <div className="mt-1 flex items-center gap-3">
        {url && !isRunning ? (
          <img src={url} alt={text('customers.photo.field')} className="size-16 rounded-full object-cover" />
        ) : (
          <Avatar large>{isRunning ? <Spinner /> : <CameraIcon className="size-6" />}</Avatar>
        )}
        <div className="min-w-0 flex-1">
          <CustomerPhotoPicker disabled={isHeld} onPick={pick} />
        </div>
      </div>
      {photo && (
        <Button look="text" disabled={isHeld} onClick={() => onChange(null)}>
          {text('customers.photo.clear')}
        </Button>
      )}
      {error ? (
        <p role="alert" className="mt-1 text-small text-danger">
          {error}
        </p>
      ) : (
        <p className="mt-1 text-small text-ink-muted">{text('customers.photo.hint')}</p>
      )}
    </fieldset>
  );
}

function useBlobUrl(blob: Blob | null): string | null {
  const [url, setUrl] = useState<string | null>(null);
  useEffect(() => {
    if (blob === null) return;
    const address = URL.createObjectURL(blob);
    setUrl(address);
    return () => {
      setUrl(null);
      URL.revokeObjectURL(address);
    };
  }, [blob]);
  return url;
}
