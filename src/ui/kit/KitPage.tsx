// Every widget in all its states, to look at and to compare with the design pictures.
import { useState } from 'react';
import { Choice } from '../Choice';
import { LocaleSelector } from '../LocaleSelector';
import { PageContainer } from '../PageContainer';
import { PageHeader } from '../PageHeader';
import { type ThemeMode, useThemeModeControls } from '../theme-mode';
import { KitControls } from './KitControls';
import { KitFeedback } from './KitFeedback';
import { KitFields } from './KitFields';
import { KitLists } from './KitLists';
import { KitPages } from './KitPages';
import { KitSummary } from './KitSummary';
import { useWords } from './use-words';

export function KitPage() {
  const w = useWords();
  const { themeMode, setThemeMode } = useThemeModeControls();
  const [textSize, setTextSize] = useState<'100' | '200'>('100');

  function changeTextSize(size: '100' | '200') {
    document.documentElement.style.fontSize = `${size}%`;
    setTextSize(size);
  }

  return (
    <PageContainer>
      <PageHeader title={w('Виджеты', 'Vidjetlar')} status={w('Все состояния', 'Barcha holatlar')} />
      <div className="flex flex-wrap gap-2 px-4 pb-3">
        <LocaleSelector variant="preferences" />
        <Choice<ThemeMode>
          label={w('Тема', 'Mavzu')}
          look="chips"
          onPage
          options={[
            { value: 'light', label: w('Светлая', 'Yorugʻ') },
            { value: 'dark', label: w('Тёмная', 'Qorongʻi') },
          ]}
          value={themeMode}
          onChange={setThemeMode}
        />
        <Choice<'100' | '200'>
          label={w('Размер текста', 'Matn oʻlchami')}
          look="chips"
          onPage
          options={[
            { value: '100', label: '100 %' },
            { value: '200', label: '200 %' },
          ]}
          value={textSize}
          onChange={changeTextSize}
        />
      </div>
      <KitSummary />
      <KitControls />
      <KitFields />
      <KitLists />
      <KitFeedback />
      <KitPages />
    </PageContainer>
  );
}
