import { afterEach, beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { ignoreTapsOnNewcomers } from './double-taps';
import { lockBodyScroll, unlockBodyScroll } from './scroll-lock';

let stop: () => void;
let pressed: string[];
let pointerId = 0;
/** What the taps say of their time: a busy machine would make a hurried thumb a calm one. */
let now: number;

function addButton(name: string, onPress?: (button: HTMLButtonElement) => void, left = 0) {
  const button = document.createElement('button');
  button.style.cssText = `position: fixed; inset: 0 auto auto ${left}px; width: 60px; height: 50px`;
  button.onclick = () => {
    pressed.push(name);
    onPress?.(button);
  };
  document.body.append(button);
  return button;
}

function touchAt(type: string, x: number) {
  const touch = { pointerId, clientX: x, clientY: 20, pointerType: 'touch', bubbles: true, cancelable: true };
  return Object.defineProperty(new PointerEvent(type, touch), 'timeStamp', { value: now });
}

/** Presses whatever stands there by now; a disabled button hears of it, but is not clicked. */
function tap(x = 20) {
  pointerId += 1;
  const target = document.elementFromPoint(x, 20);
  target?.dispatchEvent(touchAt('pointerdown', x));
  if (target instanceof HTMLButtonElement && target.disabled) return;
  target?.dispatchEvent(touchAt('click', x));
}

function pause(ms: number) {
  now += ms;
}

beforeEach(() => {
  pressed = [];
  now = 0;
  stop = ignoreTapsOnNewcomers();
});
afterEach(() => {
  stop();
  document.body.replaceChildren();
});

test('quick taps do not go through a button that the first one took away, however many follow', () => {
  addButton('navigation');
  addButton('save', (button) => button.remove());
  tap();
  for (const _impatient of [1, 2, 3]) {
    pause(250);
    tap(24);
  }
  expect(pressed).toEqual(['save']);

  pause(650);
  tap();
  tap();
  expect(pressed).toEqual(['save', 'navigation', 'navigation']);
});

test('whoever sees the new button and calmly taps on is heard', () => {
  addButton('navigation');
  addButton('save', (button) => button.remove());
  tap();
  pause(200);
  for (const _calm of [1, 2, 3, 4]) {
    tap();
    pause(500);
  }
  expect(pressed).toEqual(['save', 'navigation']);
});

test('two taps on «Удалить» spare the line that moves up, while «Далее» may be drawn anew under the thumb', () => {
  const next = addButton('next line', undefined, 60);
  const line = addButton('line', () => {
    line.remove();
    next.style.left = '0';
  });
  for (const button of [line, next]) Object.assign(button, { className: 'delete', textContent: 'Удалить' });
  tap();
  pause(150);
  tap();
  expect(pressed).toEqual(['line']);

  document.body.replaceChildren();
  pause(1_000);
  const draw = (step: number) => {
    const button = addButton(`step ${step}`, () => {
      button.remove();
      draw(step + 1);
    });
    Object.assign(button, { className: 'next', textContent: 'Далее' });
  };
  draw(1);
  tap();
  pause(150);
  tap();
  expect(pressed).toEqual(['line', 'step 1', 'step 2']);
});

test('what a hurried thumb opens stays open, and a calm one closes it', () => {
  const fold = addButton('fold', () => {
    fold.ariaExpanded = String(fold.ariaExpanded !== 'true');
  });
  fold.ariaExpanded = 'false';
  tap();
  pause(150);
  tap();
  expect(fold.ariaExpanded).toBe('true');
  pause(650);
  tap();
  expect(fold.ariaExpanded).toBe('false');
});

test('taps on a button that is disabled while it saves count as taps on that button', () => {
  addButton('navigation');
  const save = addButton('save', (button) => {
    button.disabled = true;
  });
  tap();
  pause(450);
  tap();
  pause(100);
  save.remove();
  tap();
  expect(pressed).toEqual(['save']);
});

test('nobody means what a sheet has uncovered a moment ago, even long after his last tap', () => {
  addButton('navigation');
  const save = addButton('save');
  lockBodyScroll();
  tap();
  pause(450);
  save.remove();
  unlockBodyScroll();
  tap();
  expect(pressed).toEqual(['save']);
});

test('a quick tap on the neighbour counts', () => {
  addButton('minus');
  addButton('plus', undefined, 60);
  tap(50);
  tap(70);
  expect(pressed).toEqual(['minus', 'plus']);
});

test('a double click of a mouse opens a sheet and does not close it at once, while a stepper takes both', async () => {
  const more = addButton('more', undefined, 60);
  const open = addButton('open', () => addButton('scrim'));
  await userEvent.dblClick(more);
  await userEvent.dblClick(open);
  expect(pressed).toEqual(['more', 'more', 'open']);

  await userEvent.click(document.elementFromPoint(20, 20) ?? open);
  expect(pressed).toEqual(['more', 'more', 'open', 'scrim']);
});

test('a label still clicks its field', () => {
  document.body.innerHTML = '<label style="position: fixed; inset: 0"><input type="checkbox">Опт</label>';
  tap(100);
  expect(document.querySelector('input')?.checked).toBe(true);
});
