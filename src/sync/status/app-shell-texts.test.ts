import { expect, test } from 'vitest';
import { supportedUiLocales } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';

const quotingTexts: [text: AppShellTextKey, buttons: AppShellTextKey[]][] = [
  ['appShell.sync.step.tellOwner', ['appShell.sync.sheet.ownerReportSeller']],
  ['appShell.sync.step.ownerSupport', ['appShell.sync.sheet.ownerReportOwner']],
  ['appShell.sync.step.resendAfterFix', ['appShell.sync.recovery.retryAfterRepair']],
  ['appShell.sync.step.ownerResend', ['appShell.sync.recovery.retryAfterRepair']],
  ['appShell.sync.ownerReport.needCostHistory', ['appShell.sync.recovery.retryAfterRepair']],
  ['appShell.sync.ownerReport.needCostMissing', ['appShell.sync.recovery.retryAfterRepair']],
];

test.each(supportedUiLocales)('instructions in %s name the buttons as they are labelled', (locale) => {
  for (const [key, buttons] of quotingTexts) {
    const text = translateAppShellText(locale, key, { items: 'X' });
    const quoted = [...text.matchAll(/«(.+?)»/g)].map(([, label]) => label);
    expect(quoted, key).toEqual(buttons.map((button) => translateAppShellText(locale, button)));
  }
});
