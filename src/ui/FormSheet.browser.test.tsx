import { useState } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { DateInputField } from './DateInputField';
import { endTypingWithDone } from './done-key';
import { Field } from './Field';
import { FormSheet } from './FormSheet';
import { storeUiLocale } from './locale-choice';
import { NumberField } from './NumberField';
import { type RenderedView, renderInTest } from './render-in-test';
import { SelectField } from './SelectField';
import { useSheetSubmit } from './use-sheet-submit';

let view: RenderedView;
afterEach(() => {
  view.unmount();
  storeUiLocale('ru');
});

function Order({ onSubmit }: { onSubmit: () => void }) {
  const [name, setName] = useState('');
  return (
    <FormSheet
      title="Заказ"
      submit={{ isPending: false, errorText: null, submit: onSubmit }}
      onClose={vi.fn()}
    >
      <Field required label="Название" value={name} onText={setName} />
      <div style={{ height: 1500 }} />
      <DateInputField required label="Дата" value="" onChange={vi.fn()} />
      <SelectField required label="Склад" options={[]} value={null} onChange={vi.fn()} />
    </FormSheet>
  );
}

test.each([
  { locale: 'ru', words: 'Заполните это поле.', save: 'Сохранить' },
  { locale: 'uz-Latn', words: 'Bu maydonni toʻldiring.', save: 'Saqlash' },
] as const)('empty fields say so in the language of the app: $locale', async ({ locale, words, save }) => {
  storeUiLocale(locale);
  const onSubmit = vi.fn();
  view = renderInTest(<Order onSubmit={onSubmit} />);
  const name = page.getByLabelText('Название');
  const errors = page.getByText(words);
  const saveButton = page.getByRole('button', { name: save });
  page.getByLabelText('Склад').element().scrollIntoView();

  await saveButton.click();
  expect(errors.elements()).toHaveLength(3);
  await expect.element(name).toHaveFocus();
  await expect.element(name).toHaveAccessibleDescription(words);
  await expect.element(errors.first()).toBeInViewport({ ratio: 1 });

  await name.fill('2512');
  expect(errors.elements()).toHaveLength(2);
  await saveButton.click();
  await expect.element(page.getByLabelText('Дата')).toHaveFocus();
  expect(onSubmit).not.toHaveBeenCalled();
});

function Payment({ onSubmit }: { onSubmit: (amount: string) => void }) {
  const [amount, setAmount] = useState('600000');
  return (
    <FormSheet
      title="Оплата"
      submit={{
        isPending: false,
        errorText: null,
        submit: (event) => {
          event?.preventDefault();
          onSubmit(amount);
        },
      }}
      onClose={vi.fn()}
    >
      <NumberField kind="money" label="Сумма" value={amount} onText={setAmount} />
      <div style={{ height: 200 }}>Способ оплаты</div>
    </FormSheet>
  );
}

test('a typed amount takes the place of the proposed one, and «done» books nothing that the keyboard hides', async () => {
  onTestFinished(endTypingWithDone());
  await page.viewport(360, 330);
  const onSubmit = vi.fn();
  view = renderInTest(<Payment onSubmit={onSubmit} />);
  const amount = page.getByLabelText('Сумма');
  await userEvent.type(amount, '10000{Enter}');
  await expect.element(amount).toHaveValue('10000');
  await expect.element(amount).not.toHaveFocus();
  expect(onSubmit).not.toHaveBeenCalled();

  // The keyboard is gone; what he has typed himself can be gone on with.
  await page.viewport(360, 592);
  await userEvent.type(amount, '0{Enter}');
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith('100000');
});

test('on a PC Enter leaves the focus in a field of a long form, and Tab goes on to the next', async () => {
  onTestFinished(endTypingWithDone());
  await page.viewport(1366, 640);
  view = renderInTest(<Order onSubmit={vi.fn()} />);
  await userEvent.type(page.getByLabelText('Название'), '2512{Enter}{Tab}');
  await expect.element(page.getByLabelText('Дата')).toHaveFocus();
});

function SlowPayment({ save }: { save: (amount: string) => Promise<void> }) {
  const [amount, setAmount] = useState('');
  const submit = useSheetSubmit({ save: () => save(amount), failureText: 'Не вышло', onSaved: vi.fn() });
  return (
    <FormSheet title="Оплата" submit={submit} onClose={vi.fn()}>
      <NumberField kind="money" label="Сумма" value={amount} onText={setAmount} />
    </FormSheet>
  );
}

test('while an amount is being booked no other can take its place; refused, it can be typed on', async () => {
  let refuse = () => {};
  const save = vi.fn(() => new Promise<void>((_resolve, reject) => (refuse = reject)));
  view = renderInTest(<SlowPayment save={save} />);
  const amount = page.getByLabelText('Сумма');
  await userEvent.type(amount, '100{Enter}');
  await expect.element(page.getByRole('button', { name: 'Сохраняем…' })).toBeVisible();
  await userEvent.keyboard('77');
  expect(save).toHaveBeenCalledExactlyOnceWith('100');
  await expect.element(amount).toHaveValue('100');

  refuse();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не вышло');
  await userEvent.type(amount, '0');
  await expect.element(amount).toHaveValue('1000');
});
