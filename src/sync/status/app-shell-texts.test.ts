import { expect, test } from 'vitest';
import { supportedUiLocales } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';

const cancel = 'appShell.sync.recovery.cancelOperation';

const quotingTexts: [text: AppShellTextKey, buttons: AppShellTextKey[]][] = [
  ['appShell.sync.step.tellOwner', ['appShell.sync.sheet.ownerReportSeller']],
  ['appShell.sync.step.ownerSupport', ['appShell.sync.sheet.ownerReportOwner']],
  ['appShell.sync.step.resendAfterFix', ['appShell.sync.recovery.retryAfterRepair']],
  ['appShell.sync.step.ownerResend', ['appShell.sync.recovery.retryAfterRepair']],
  ['appShell.sync.user.retry', ['appShell.sync.recovery.refreshAndRetry', cancel]],
  [
    'appShell.sync.user.retrySale',
    ['appShell.sync.recovery.refreshAndRetry', 'appShell.sync.recovery.correct', cancel],
  ],
  ['appShell.sync.user.correctionTooLate', [cancel]],
  [
    'appShell.sync.user.retryOrCorrect',
    ['appShell.sync.recovery.refreshAndRetry', 'appShell.sync.recovery.correct'],
  ],
  ['appShell.sync.user.enterAgain', ['appShell.sync.recovery.restoreServer']],
  ['appShell.sync.user.enterAgainLater', ['appShell.sync.recovery.restoreServer']],
  ['appShell.sync.user.voidOrReturn', ['appShell.sync.recovery.restoreServer']],
  ['appShell.sync.user.payoutAsDebt', ['appShell.sync.recovery.restoreServer']],
  ['appShell.sync.user.duplicate', ['appShell.sync.recovery.restoreServer']],
  ['appShell.sync.user.overdue', ['appShell.sync.recovery.check']],
  ['appShell.sync.user.leftByColleague', ['appShell.sync.recovery.send', cancel]],
  ['appShell.sync.ownerReport.needCostHistory', ['appShell.sync.recovery.retryAfterRepair']],
  ['appShell.sync.ownerReport.needCostMissing', ['appShell.sync.recovery.retryAfterRepair']],
];

test.each(supportedUiLocales)('instructions in %s name the buttons as they are labelled', (locale) => {
  for (const [key, buttons] of quotingTexts) {
    const action = translateAppShellText(locale, cancel);
    const text = translateAppShellText(locale, key, { items: 'X', action });
    const quoted = [...text.matchAll(/«(.+?)»/g)].map(([, label]) => label);
    expect(quoted, key).toEqual(buttons.map((button) => translateAppShellText(locale, button)));
  }
});
