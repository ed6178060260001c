import { useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { testId } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { answerRequests, type SentRequest } from '../../sync/test-network';
import { pullPage } from '../../sync/test-server';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { CustomerPhotoField } from './CustomerPhotoField';
import { pickPhoto } from './pick-photo';
import { useNewCustomerPhotoUploader } from './use-new-customer-photo';

const customerId = testId(31);
let view: RenderedView;
let sent: SentRequest[];

/** A form that keeps all that is entered in one value, as the sale screen does. */
function CustomerForm() {
  const [form, setForm] = useState<{ name: string; photo: Blob | null } | null>({ name: '', photo: null });
  const uploadPhoto = useNewCustomerPhotoUploader();
  if (form === null) return 'Сохранено';
  return (
    <>
      <input
        aria-label="Имя"
        value={form.name}
        onChange={({ target }) => setForm({ ...form, name: target.value })}
      />
      <CustomerPhotoField
        photo={form.photo}
        disabled={false}
        onChange={(photo) => setForm({ ...form, photo })}
      />
      <button
        type="button"
        onClick={() => {
          if (form.photo) uploadPhoto(customerId, form.photo);
          setForm(null);
        }}
      >
        Сохранить
      </button>
    </>
  );
}

beforeEach(async () => {
  await openDevice('owner');
  sent = answerRequests(({ method }) =>
    Response.json(method === 'PUT' ? { photoId: testId(77) } : pullPage()),
  );
  view = renderInTest(<CustomerForm />);
});
afterEach(() => {
  view.unmount();
  closeDevice();
});

test('what is typed while a photo is prepared stays', async () => {
  await pickPhoto();
  await page.getByLabelText('Имя').fill('Азиз');
  await expect.element(page.getByAltText('Фото клиента')).toBeVisible();
  await expect.element(page.getByLabelText('Имя')).toHaveValue('Азиз');
});

test('a photo goes along with a customer who is saved before it is prepared', async () => {
  await pickPhoto();
  (page.getByRole('button', { name: 'Сохранить' }).element() as HTMLElement).click();
  const uploads = () => sent.filter(({ method }) => method === 'PUT');
  await expect.poll(() => uploads().length).toBe(1);
  const image = new Image();
  image.src = (uploads()[0]?.body as { dataBase64?: string } | undefined)?.dataBase64 ?? '';
  await image.decode();
  expect([image.naturalWidth, image.naturalHeight]).toEqual([640, 480]);
});
