/*
 * Lets the user choose the theme and the language. The theme is read and written through the
 * shared theme controls and the language through LocaleSelector, so this section holds no state of
 * its own.
 */
import { Band } from '../../ui/Band';
import { Choice } from '../../ui/Choice';
import { LocaleSelector } from '../../ui/LocaleSelector';
import { fieldLabelStyle } from '../../ui/styles';
import { type ThemeMode, useThemeModeControls } from '../../ui/theme-mode';
import { useText } from '../../ui/use-text';
import { translatePreferencesText } from './settings-texts';

/**
 * The order here is the order of the options. Each value also ends a text key,
 * preferences.theme.light for example, so a new theme needs its text as well.
 */
const themes: readonly ThemeMode[] = ['light', 'dark'];

export function AppearanceSection() {
  const t = useText(translatePreferencesText);
  const { themeMode, setThemeMode } = useThemeModeControls();
  // Used twice: as the visible caption, hidden from screen readers, and as the label given to
  // Choice.
  const themeLabel = t('preferences.themeSelectorLabel');
  return (
    <Band title={t('preferences.appearanceLabel')}>
      <div className="grid gap-3 px-4 pb-4">
        <div className="grid gap-1">
          <span aria-hidden="true" className={fieldLabelStyle}>
            {themeLabel}
          </span>
          <Choice
            label={themeLabel}
            options={themes.map((value) => ({ value, label: t(`preferences.theme.${value}`) }))}
            value={themeMode}
            onChange={setThemeMode}
          />
        </div>
        <LocaleSelector variant="preferences" showLegend />
      </div>
    </Band>
  );
}
