import { useState } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { DateInputField } from './DateInputField';
import { renderInTest } from './render-in-test';

const today = '2026-06-28';
const field = page.getByLabelText('Дата');
const book = vi.fn<(day: string) => void>();

function Payment() {
  const [day, setDay] = useState(today);
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        book(day);
      }}
    >
      <DateInputField label="Дата" max={today} value={day} onChange={(typed) => typed && setDay(typed)} />
      <button type="submit">Записать</button>
      <button type="button" onClick={() => setDay(today)}>
        Сегодня
      </button>
    </form>
  );
}

beforeEach(() => {
  book.mockClear();
  onTestFinished(renderInTest(<Payment />).unmount);
  field.element().focus();
});

test.each([
  { typed: '02022026', booked: ['2026-02-02'], said: '' },
  { typed: '020226', booked: ['2026-02-02'], said: '' },
  { typed: '020227', booked: [], said: 'Будущие даты недоступны.' },
])(
  '$typed and Enter book $booked: the day that was typed, and none ahead',
  async ({ typed, booked, said }) => {
    await userEvent.keyboard(`${typed}{Enter}`);
    expect(book.mock.calls.flat()).toEqual(booked);
    await expect.element(field).toHaveAccessibleDescription(said);
  },
);

test('the day of a button that leaves the focus in the field stands there too: the other one can be picked anew', async () => {
  await userEvent.keyboard('02022026');
  (page.getByText('Сегодня').element() as HTMLElement).click();
  await expect.element(field).toHaveValue(today);
});
