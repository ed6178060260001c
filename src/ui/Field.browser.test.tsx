import { useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Field } from './Field';
import { renderInTest } from './render-in-test';

function Shortage() {
  const [text, setText] = useState('30');
  return (
    <>
      <Field type="number" inputMode="numeric" label="Количество" value={text} onText={setText} />
      <button type="button" onClick={() => setText('40')}>
        Всё
      </button>
    </>
  );
}

test('a typed number takes the place of one that was proposed, and is itself gone on with', async () => {
  onTestFinished(renderInTest(<Shortage />).unmount);
  const field = page.getByLabelText('Количество');
  const type = async (text: string) => {
    await userEvent.type(field, text);
    (document.activeElement as HTMLElement).blur();
  };
  await type('1');
  await expect.element(field).toHaveValue(1);
  await type('2');
  await expect.element(field).toHaveValue(12);
  await page.getByText('Всё').click();
  await type('5');
  await expect.element(field).toHaveValue(5);
});

test('a proposal that changes under the cursor is replaced by what is typed all the same', async () => {
  onTestFinished(renderInTest(<Shortage />).unmount);
  const field = page.getByLabelText('Количество');
  await field.click();
  (page.getByText('Всё').element() as HTMLElement).click();
  await expect.element(field).toHaveValue(40);
  await userEvent.keyboard('12');
  await expect.element(field).toHaveValue(12);
});

test('a proposal that changes in a field that was left does not call the keyboard back', async () => {
  onTestFinished(renderInTest(<Shortage />).unmount);
  const field = page.getByLabelText('Количество');
  await field.click();
  (document.activeElement as HTMLElement).blur();
  (page.getByText('Всё').element() as HTMLElement).click();
  await expect.element(field).toHaveValue(40);
  await expect.element(field).not.toHaveFocus();
});
