// Before stock is written: the store was chosen by default, and saving makes it the current one.
import { translatorOf } from '../domain/text/translate';
import { Alert } from '../ui/Alert';
import { useText } from '../ui/use-text';

const ru = {
  known:
    'Магазин «{store}» показан по умолчанию, но ещё не подтверждён. Сохранение выберет его текущим и запишет операцию туда. Если нужен другой магазин, смените его в верхней панели.',
  unknown:
    'Показанный магазин выбран по умолчанию, но ещё не подтверждён. Сохранение выберет его текущим и запишет операцию туда. Если нужен другой магазин, смените его в верхней панели.',
};
const uz: Record<keyof typeof ru, string> = {
  known:
    '«{store}» doʻkoni odatiy tanlov sifatida koʻrsatilgan, ammo hali tasdiqlanmagan. Saqlash uni joriy doʻkon qilib tanlaydi va amalni shu yerga yozadi. Boshqa doʻkon kerak boʻlsa, uni yuqori paneldan almashtiring.',
  unknown:
    'Koʻrsatilgan doʻkon odatiy tanlov sifatida belgilangan, ammo hali tasdiqlanmagan. Saqlash uni joriy doʻkon qilib tanlaydi va amalni shu yerga yozadi. Boshqa doʻkon kerak boʻlsa, uni yuqori paneldan almashtiring.',
};
const translateStoreNotice = translatorOf({ ru, 'uz-Latn': uz });

export function UnconfirmedStoreNotice({ currentStoreLabel }: { currentStoreLabel: string | null }) {
  const t = useText(translateStoreNotice);
  return (
    <Alert tone="warning">
      {currentStoreLabel === null ? t('unknown') : t('known', { store: currentStoreLabel })}
    </Alert>
  );
}
