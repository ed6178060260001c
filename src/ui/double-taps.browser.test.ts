import { afterEach, beforeEach, expect, test } from 'vitest';
import { ignoreTapsThroughSheets } from './double-taps';

let stop: () => void;
let pressed: string[];

function addButton(name: string, parent: Element, onPress?: () => void) {
  const button = document.createElement('button');
  button.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 100px; height: 50px';
  button.onclick = () => {
    pressed.push(name);
    onPress?.();
  };
  parent.append(button);
}

/** Presses whatever stands there by now. */
function tap(x = 20) {
  const touch = { clientX: x, clientY: 20, pointerType: 'touch', bubbles: true, cancelable: true };
  document.elementFromPoint(x, 20)?.dispatchEvent(new PointerEvent('click', touch));
}

beforeEach(() => {
  pressed = [];
  addButton('navigation', document.body);
  const sheet = document.createElement('div');
  sheet.dataset.mobileSheetOverlay = '';
  addButton('save', sheet, () => sheet.remove());
  document.body.append(sheet);
  stop = ignoreTapsThroughSheets();
});
afterEach(() => {
  stop();
  document.body.replaceChildren();
});

test('the second of two quick taps does not go through a sheet that the first one closed', async () => {
  tap();
  tap(24);
  expect(pressed).toEqual(['save']);

  await new Promise((resolve) => setTimeout(resolve, 450));
  tap();
  tap();
  expect(pressed).toEqual(['save', 'navigation', 'navigation']);
});

test('a quick tap in another place counts', () => {
  tap();
  tap(80);
  expect(pressed).toEqual(['save', 'navigation']);
});
