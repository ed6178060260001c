import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { BottomSheet, type BottomSheetProps } from './BottomSheet';
import { Choice } from './Choice';
import { Field } from './Field';
import { PickerSearch } from './PickerSearch';
import { dragInTest, type RenderedView, renderInTest } from './render-in-test';

let view: RenderedView | null = null;
const render = (...view_: Parameters<typeof renderInTest>) => {
  view = renderInTest(...view_);
  return view;
};

beforeEach(() => {
  // Events made by hand belong to no real pointer, which the browser refuses to capture.
  vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => undefined);
});
afterEach(() => {
  view?.unmount();
  vi.restoreAllMocks();
});

const dialog = (name: string) => page.getByRole('dialog', { name });
const element = (name: string) => dialog(name).element() as HTMLElement;
const afterClosing = () => new Promise((resolve) => setTimeout(resolve, 300));

/** A button that opens a sheet, which can open another one on top. */
function TwoSheets({ hideOpener = false }: { hideOpener?: boolean }) {
  const [open, setOpen] = useState(0);
  return (
    <>
      <button type="button" onClick={() => setOpen(1)}>
        Открыть
      </button>
      {open > 0 && (
        <BottomSheet title="Нижний" onClose={() => setOpen(0)}>
          <button type="button">Первая</button>
          {!(hideOpener && open === 2) && (
            <button type="button" onClick={() => setOpen(2)}>
              Ещё лист
            </button>
          )}
        </BottomSheet>
      )}
      {open === 2 && <BottomSheet title="Верхний" onClose={() => setOpen(1)} />}
    </>
  );
}

/** A screen whose button waits until what was saved is taken in. */
function Payment() {
  const [step, setStep] = useState<'before' | 'open' | 'saved'>('before');
  return (
    <main tabIndex={-1}>
      <button type="button" disabled={step === 'saved'} onClick={() => setStep('open')}>
        Записать оплату
      </button>
      {step === 'open' && <BottomSheet title="Оплата" onClose={() => setStep('saved')} />}
    </main>
  );
}

describe('focus', () => {
  test('goes into the sheet, round inside it, and back to where it was', async () => {
    render(<TwoSheets />);
    const opener = page.getByRole('button', { name: 'Открыть' });
    await opener.click();
    expect(document.activeElement).toBe(element('Нижний'));
    await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
    expect(document.activeElement?.textContent).toBe('Ещё лист');
    await userEvent.keyboard('{Tab}');
    expect(document.activeElement?.getAttribute('aria-label')).toBe('Закрыть');
    await userEvent.keyboard('{Escape}');
    await expect.poll(() => document.activeElement).toBe(opener.element());
    expect(page.getByRole('dialog').elements()).toHaveLength(0);
  });

  test.each([
    { hideOpener: false, focused: 'Ещё лист' },
    { hideOpener: true, focused: 'Закрыть' },
  ])('returns to the lower sheet (its opener gone: $hideOpener)', async ({ hideOpener, focused }) => {
    render(<TwoSheets hideOpener={hideOpener} />);
    await page.getByRole('button', { name: 'Открыть' }).click();
    await page.getByRole('button', { name: 'Ещё лист' }).click();
    const lower = document.querySelector('[data-mobile-sheet-overlay]');
    expect(lower?.hasAttribute('inert')).toBe(true);
    expect(lower?.querySelector('[role="dialog"]')?.getAttribute('aria-hidden')).toBe('true');

    // What the Android back button sends to the topmost sheet.
    element('Верхний').dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    await expect.poll(() => document.querySelectorAll('[role="dialog"]')).toHaveLength(1);
    expect(lower?.hasAttribute('inert')).toBe(false);
    expect(element('Нижний').getAttribute('aria-modal')).toBe('true');
    const { activeElement } = document;
    expect(activeElement?.getAttribute('aria-label') ?? activeElement?.textContent).toBe(focused);
  });

  test('stays in the sheet when the control that has it goes', async () => {
    render(<TwoSheets hideOpener />);
    await page.getByRole('button', { name: 'Открыть' }).click();
    const control = page.getByRole('button', { name: 'Первая' }).element() as HTMLElement;
    control.focus();
    control.style.visibility = 'hidden';
    await expect.poll(() => document.activeElement).toBe(element('Нижний'));
  });

  test('goes to the screen when what opened the sheet is disabled meanwhile', async () => {
    render(<Payment />);
    await page.getByRole('button', { name: 'Записать оплату' }).click();
    await expect.element(dialog('Оплата')).toHaveFocus();
    await userEvent.keyboard('{Escape}');
    await expect.element(page.getByRole('main')).toHaveFocus();
  });

  test('goes back to what opened the first of two sheets when one gave way to the other', async () => {
    const screen = (sheet: string | null) => (
      <>
        <button type="button">Открыть</button>
        {sheet !== null && (
          <BottomSheet key={sheet} title={sheet} onClose={() => undefined}>
            <button type="button">Дальше</button>
          </BottomSheet>
        )}
      </>
    );
    const { rerender } = render(screen(null));
    const opener = page.getByRole('button', { name: 'Открыть' }).element() as HTMLElement;
    opener.focus();
    rerender(screen('Первый'));
    (page.getByRole('button', { name: 'Дальше' }).element() as HTMLElement).focus();
    rerender(screen('Второй'));
    expect(document.activeElement).toBe(element('Второй'));
    rerender(screen(null));
    await expect.poll(() => document.activeElement).toBe(opener);
  });

  test('reaches a long text without controls, so that its keys scroll it', async () => {
    renderSheet({ children: <div style={{ height: 5000 }} /> });
    const area = document.querySelector('[data-mobile-sheet-scroll]') as HTMLElement;
    await userEvent.keyboard('{Tab}{Tab}');
    expect(document.activeElement).toBe(area);
    await userEvent.keyboard('{Tab}');
    expect(document.activeElement?.getAttribute('aria-label')).toBe('Закрыть');
  });

  test('goes on from a stop that only the browser has', async () => {
    renderSheet({
      children: (
        <>
          <details>
            <summary>Подробнее</summary>
          </details>
          <button type="button">Дальше</button>
        </>
      ),
    });
    await userEvent.keyboard('{Tab}{Tab}');
    await expect.element(page.getByText('Подробнее')).toHaveFocus();
    await userEvent.keyboard('{Tab}');
    await expect.element(page.getByText('Дальше')).toHaveFocus();
  });

  test('does not leave by a choice at the end whose last option is not the chosen one', async () => {
    const options = ['Наличные', 'Карта'].map((value) => ({ value, label: value }));
    renderSheet({
      children: <Choice label="Оплата" value="Наличные" onChange={vi.fn()} options={options} />,
    });
    await userEvent.keyboard('{Tab}{Tab}');
    await expect.element(page.getByLabelText('Наличные')).toHaveFocus();
    await userEvent.keyboard('{Tab}');
    expect(document.activeElement?.getAttribute('aria-label')).toBe('Закрыть');
  });
});

function renderSheet(properties: Partial<BottomSheetProps> = {}) {
  const onClose = vi.fn();
  render(<BottomSheet title="Лист" onClose={onClose} {...properties} />);
  return onClose;
}
const pressEscape = () =>
  element('Лист').dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
const header = () => element('Лист').querySelector('h2') as HTMLElement;

describe('closing', () => {
  test('two quick Escapes close once', async () => {
    const onClose = renderSheet({ onBeforeClose: () => undefined });
    pressEscape();
    pressEscape();
    await expect.poll(() => onClose).toHaveBeenCalled();
    await afterClosing();
    expect(onClose).toHaveBeenCalledTimes(1);
  });

  test.each<[string, Partial<BottomSheetProps>]>([
    ['closeDisabled', { closeDisabled: true }],
    ['an owner who says no', { onBeforeClose: () => false }],
  ])('%s holds against every way out', async (_name, properties) => {
    const onClose = renderSheet(properties);
    pressEscape();
    for (const button of document.querySelectorAll<HTMLElement>('[data-mobile-sheet-overlay] button')) {
      button.click();
    }
    await dragInTest(header(), [{ y: 200 }]);
    await afterClosing();
    expect(onClose).not.toHaveBeenCalled();
    expect(element('Лист').style.translate).toBe('');
  });

  test.each([
    { name: '5 px', steps: [{ y: 5 }], end: 'pointerup', closes: false },
    { name: '100 px, slowly', steps: [{ y: 99 }, { y: 100, afterMs: 60 }], end: 'pointerup', closes: false },
    { name: '100 px, fast', steps: [{ y: 10 }, { y: 100 }], end: 'pointerup', closes: true },
    { name: '130 px, slowly', steps: [{ y: 129 }, { y: 130, afterMs: 60 }], end: 'pointerup', closes: true },
    { name: '200 px, cancelled', steps: [{ y: 200 }], end: 'pointercancel', closes: false },
  ] as const)('a drag of $name closes: $closes', async ({ steps, end, closes }) => {
    const onClose = renderSheet();
    await dragInTest(header(), steps, end);
    if (closes) await expect.poll(() => onClose).toHaveBeenCalled();
    await afterClosing();
    expect(onClose).toHaveBeenCalledTimes(closes ? 1 : 0);
  });

  test('a press on a button in the header starts no drag', async () => {
    renderSheet();
    await dragInTest(page.getByRole('button', { name: 'Закрыть' }).element(), [{ y: 60 }], 'pointercancel');
    expect(element('Лист').style.translate).toBe('');
  });
});

test.each([
  { where: 'the same page', leave: () => undefined, returns: true },
  { where: 'another page', leave: () => history.pushState({ idx: 7 }, ''), returns: false },
])('the page scrolls back only on $where, once the last sheet is gone', async ({ leave, returns }) => {
  const sheets = (count: number) => (
    <div style={{ height: 5000 }}>
      {count > 0 && <BottomSheet title="Один" onClose={() => undefined} />}
      {count > 1 && <BottomSheet title="Два" onClose={() => undefined} />}
    </div>
  );
  const { rerender } = render(sheets(0));
  window.scrollTo(0, 700);
  rerender(sheets(2));
  window.scrollTo(0, 300);
  leave();
  rerender(sheets(1));
  expect([window.scrollY, document.body.style.overflow]).toEqual([300, 'hidden']);
  rerender(sheets(0));
  expect([window.scrollY, document.body.style.overflow]).toEqual([returns ? 700 : 300, '']);
});

test('the header of a scrolled page stays in place under a sheet', () => {
  const screen = (isOpen: boolean) => (
    <div style={{ height: 5000 }}>
      <header style={{ position: 'sticky', top: 0 }}>mabrel</header>
      {isOpen && <BottomSheet title="Один" onClose={() => undefined} />}
    </div>
  );
  const { rerender } = render(screen(false));
  window.scrollTo(0, 700);
  rerender(screen(true));
  expect(document.querySelector('header')?.getBoundingClientRect().top).toBe(0);
});

test('a field low in the sheet comes into view with room around it', async () => {
  renderSheet({
    children: (
      <>
        <div style={{ height: 1500 }} />
        <input aria-label="Заметка" />
        <div style={{ height: 500 }} />
      </>
    ),
  });
  const field = page.getByLabelText('Заметка').element() as HTMLElement;
  const area = document.querySelector('[data-mobile-sheet-scroll]') as HTMLElement;
  field.focus({ preventScroll: true });
  await expect
    .poll(() => Math.round(area.getBoundingClientRect().bottom - field.getBoundingClientRect().bottom))
    .toBe(18);
});

test('a tapped option stays under the thumb, also while the keyboard closes', async () => {
  await page.viewport(360, 330);
  renderSheet({
    fullScreen: true,
    description: 'Сколько клиент платит сейчас.',
    children: (
      <>
        <div style={{ height: 500 }} />
        <Choice
          label="Оплата"
          value={null}
          onChange={vi.fn()}
          options={[{ value: 'card', label: 'Карта' }]}
        />
        <div style={{ height: 500 }} />
      </>
    ),
  });
  await page.getByRole('button', { name: 'Показать пояснение' }).click();
  const option = page.getByText('Карта');
  option.element().scrollIntoView();
  const before = option.element().getBoundingClientRect().top;
  await option.click();
  await expect.element(page.getByRole('radio')).toHaveFocus();
  await page.viewport(360, 460);
  await afterClosing();
  expect(option.element().getBoundingClientRect().top).toBe(before);
});

test('the keyboard leads to no row below the edge of the sheet or under its search', async () => {
  await page.viewport(360, 600);
  const names = Array.from({ length: 20 }, (_, index) => `Клиент ${index + 1}`);
  renderSheet({
    fullScreen: true,
    children: (
      <>
        <PickerSearch label="Поиск" placeholder="Имя" value="" onChange={vi.fn()} />
        <div>
          {names.map((name) => (
            <button key={name} type="button" style={{ display: 'block', height: 57 }}>
              {name}
            </button>
          ))}
        </div>
      </>
    ),
  });
  const seen: (string | null)[] = [];
  await userEvent.keyboard('{Shift>}');
  for (const _name of names) {
    await userEvent.keyboard('{Tab}');
    const row = document.activeElement as HTMLElement;
    const { left, top, bottom } = row.getBoundingClientRect();
    const isWhole = [top + 1, bottom - 1].every((y) => document.elementFromPoint(left + 1, y) === row);
    if (isWhole) seen.push(row.textContent);
  }
  await userEvent.keyboard('{/Shift}');
  expect(seen).toEqual(names.toReversed());
});

test.each([
  { reason: 'with large text', fontSize: '200%', alertHeight: 0 },
  { reason: 'under a warning', fontSize: '', alertHeight: 120 },
])('$reason the buttons leave the room over an open keyboard to what is typed', async (sizes) => {
  await page.viewport(360, 330);
  document.documentElement.style.fontSize = sizes.fontSize;
  renderSheet({
    footer: (
      <>
        <div style={{ height: sizes.alertHeight, flexBasis: '100%' }} />
        <button type="button">Записать</button>
      </>
    ),
    children: (
      <>
        <Field label="Сумма" />
        <div style={{ height: 500 }} />
      </>
    ),
  });
  (page.getByLabelText('Сумма').element() as HTMLElement).focus();
  await expect.element(page.getByText('Записать')).not.toBeVisible();
  // The browser scrolls by whole pixels.
  await expect.element(page.getByLabelText('Сумма')).toBeInViewport({ ratio: 0.98 });
  (document.activeElement as HTMLElement).blur();
  await expect.element(page.getByText('Записать')).toBeVisible();
  document.documentElement.style.fontSize = '';
});

test('on a low phone what a search finds stands over the keyboard and takes the first tap', async () => {
  await page.viewport(360, 380);
  const choose = vi.fn();
  renderSheet({
    fullScreen: true,
    footer: (
      <button type="button" style={{ height: 100 }}>
        К сборке
      </button>
    ),
    children: (
      <>
        <div style={{ height: 240 }} />
        <input type="search" aria-label="Поиск" />
        <button type="button" onClick={choose} style={{ display: 'block', marginTop: 60, height: 40 }}>
          2512 Классик
        </button>
        <div style={{ height: 300 }} />
      </>
    ),
  });
  (page.getByLabelText('Поиск').element() as HTMLElement).focus({ preventScroll: true });
  await expect.element(page.getByText('2512 Классик')).toBeInViewport({ ratio: 1 });
  await page.getByText('2512 Классик').click();
  expect(choose).toHaveBeenCalledOnce();
  await expect.element(page.getByText('К сборке')).toBeVisible();
});
