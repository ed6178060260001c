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
