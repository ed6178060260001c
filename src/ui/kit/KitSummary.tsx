// Figures: the dark panel, amounts in a column, key figures.
import { AmountRow } from '../AmountRow';
import { Badge } from '../Badge';
import { Band } from '../Band';
import { Button } from '../Button';
import { Hero, HeroFigure } from '../Hero';
import { Money } from '../Money';
import { BackRow } from '../PageHeader';
import { Seam } from '../Seam';
import { StatTile, StatTiles } from '../StatTile';
import { useWords } from './use-words';

export function KitSummary() {
  const w = useWords();
  const sum = (amount: string) => `${amount} ${w('сум', 'soʻm')}`;
  return (
    <>
      <Hero aria-label={w('Сегодня', 'Bugun')}>
        <BackRow
          label={w('Назад', 'Orqaga')}
          caption={w('Клиент', 'Mijoz')}
          onBack={() => undefined}
          action={<Button look="text">{w('Изменить', 'Oʻzgartirish')}</Button>}
        />
        <HeroFigure
          caption={w('Продано', 'Sotildi')}
          aside={<Badge>{w('86 шт.', '86 dona')}</Badge>}
          detail={w('14 продаж · 1 возвр.', '14 ta savdo · 1 qayt.')}
        >
          <Money size="figure">{sum('18 640 000')}</Money>
        </HeroFigure>
        <AmountRow label={w('Оплата при продаже', 'Savdodagi toʻlov')}>
          <Money>{sum('12 390 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Новый долг', 'Yangi qarz')}>
          <Money tone="debt">{sum('6 250 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Погашение долга', 'Qarz toʻlovi')}>
          <Money tone="in">{sum('3 100 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Расходы', 'Xarajatlar')}>
          <Money tone="out">{sum('420 000')}</Money>
        </AmountRow>
        <Seam />
        <AmountRow label={w('Деньги после расходов', 'Xarajatlardan keyingi pul')} strong>
          <Money size="heading">{sum('15 070 000')}</Money>
        </AmountRow>
        <div className="mt-3 flex flex-wrap gap-2">
          <Button className="flex-auto">{w('Записать оплату', 'Toʻlovni yozish')}</Button>
          <Button look="secondary" className="flex-auto">
            {w('Добавить долг', 'Qarz qoʻshish')}
          </Button>
        </div>
      </Hero>
      <Band title={w('Чек', 'Chek')} note={w('К оплате 11 140 000 сум', 'Toʻlanadi: 11 140 000 soʻm')} padded>
        <AmountRow label="2512 Классик">
          <Money>{sum('6 000 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Получено', 'Olindi')}>
          <Money tone="in">{sum('5 000 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Возврат', 'Qaytarish')}>
          <Money tone="out">{sum('-420 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Останется в долг', 'Qarzga qoladi')}>
          <Money tone="debt">{sum('6 140 000')}</Money>
        </AmountRow>
        <AmountRow label={w('Скидка', 'Chegirma')}>
          <Money>{sum('0')}</Money>
        </AmountRow>
        <Seam />
        <AmountRow label={w('Итого', 'Jami')} strong>
          <Money size="title">{sum('11 140 000')}</Money>
        </AmountRow>
      </Band>
      <Band title={w('Чужие деньги', 'Chet el puli')} padded>
        <AmountRow label={w('Фабрика «Хун Ша»', '«Xun Sha» fabrikasi')}>
          <Money>52 382,5 CNY</Money>
        </AmountRow>
        <AmountRow label={w('Айгуль эже, Дордой', 'Aygul eje, Doʻrdoy')}>
          <Money tone="debt">87 700 KGS</Money>
        </AmountRow>
        <AmountRow label={w('Карго', 'Kargo')}>
          <Money tone="owed">486,5 USD</Money>
        </AmountRow>
        <AmountRow label={w('Себестоимость', 'Tannarx')}>
          <Money>{sum('165 000')}</Money>
        </AmountRow>
      </Band>
      <Band>
        <StatTiles>
          <StatTile
            label={w('Расходы', 'Xarajatlar')}
            change={
              <Badge small tone="danger">
                +21%
              </Badge>
            }
            caption={w('6 записей', '6 ta yozuv')}
            onClick={() => undefined}
          >
            <Money size="heading" tone="out">
              {sum('1 850 000')}
            </Money>
          </StatTile>
          <StatTile
            label={w('Новый долг', 'Yangi qarz')}
            change={
              <Badge small tone="success">
                −4%
              </Badge>
            }
            caption={w('38% продаж в долг', 'savdoning 38% qarzga')}
            onClick={() => undefined}
          >
            <Money size="heading" tone="debt">
              {sum('31 850 000')}
            </Money>
          </StatTile>
          <StatTile
            label={w('Средний чек', 'Oʻrtacha chek')}
            caption={w('по 79 чекам', '79 ta chek boʻyicha')}
          >
            <Money size="heading">{sum('1 063 291')}</Money>
          </StatTile>
          <StatTile label={w('Продано, шт.', 'Sotildi, dona')} caption={w('31 позиция', '31 ta pozitsiya')}>
            412
          </StatTile>
        </StatTiles>
      </Band>
    </>
  );
}
