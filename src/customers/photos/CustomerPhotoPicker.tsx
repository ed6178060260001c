import { type ChangeEvent, type ReactNode, useRef } from 'react';
import { Button } from '../../ui/Button';
import { CameraIcon, ImageIcon } from '../../ui/icons';
import { useText } from '../../ui/use-text';
import { translatePhotoText } from './photo-texts';

export interface CustomerPhotoPickerProps {
  disabled: boolean;
  onPick: (file: File) => void;
}

/** Two ways to a photo: the camera, or what is on the phone already. */
export function CustomerPhotoPicker(props: CustomerPhotoPickerProps) {
  const text = useText(translatePhotoText);
  return (
    <div className="flex flex-wrap gap-2">
      <FileButton {...props} capture="environment" icon={<CameraIcon className="size-5" />}>
        {text('customers.photo.take')}
      </FileButton>
      <FileButton {...props} icon={<ImageIcon className="size-5" />}>
        {text('customers.photo.choose')}
      </FileButton>
    </div>
  );
}

function FileButton({
  disabled,
  onPick,
  capture,
  icon,
  children,
}: CustomerPhotoPickerProps & { capture?: 'environment'; icon: ReactNode; children: ReactNode }) {
  const chooser = useRef<HTMLInputElement>(null);
  function take(event: ChangeEvent<HTMLInputElement>) {
    const [file] = event.target.files ?? [];
    // Cleared, so that the same picture can be picked again.
    event.target.value = '';
    if (file) onPick(file);
  }
  return (
    <>
      <input ref={chooser} type="file" accept="image/*" capture={capture} hidden onChange={take} />
      <Button
        look="secondary"
        compact
        icon={icon}
        disabled={disabled}
        onClick={() => chooser.current?.click()}
        className="flex-[1_1_8rem]"
      >
        {children}
      </Button>
    </>
  );
}
