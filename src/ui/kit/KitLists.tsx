// Rows of lists, badges, folding sections, empty lists.
import { Users } from 'lucide-react';
import { Avatar } from '../Avatar';
import { Badge } from '../Badge';
import { Band } from '../Band';
import { Button } from '../Button';
import { ColorDot } from '../ColorDot';
import { Fact, Facts } from '../Columns';
import { Disclosure } from '../Disclosure';
import { EmptyState } from '../EmptyState';
import { Fold } from '../Fold';
import { ArrowRightIcon, PackageIcon, PlusIcon, StoreIcon } from '../icons';
import { ButtonRow, LinkRow, ListRow, RowLine, Tally } from '../ListRow';
import { Money, MoneyText } from '../Money';
import { ShareBar } from '../ShareBar';
import { useWords } from './use-words';

export function KitLists() {
  const w = useWords();
  const sum = (amount: string) => `${amount} ${w('сум', 'soʻm')}`;
  return (
    <>
      <Band title={w('Продажи', 'Savdolar')} note={w('14 продаж', '14 ta savdo')} divided>
        <ButtonRow chevron="down" aria-expanded={false}>
          <RowLine end={<Money>{sum('11 140 000')}</Money>}>{w('Азиз ака', 'Aziz aka')}</RowLine>
          <RowLine quiet end="14:32">
            <Badge tone="debt">{w('Долг 6 140 000 сум', 'Qarz 6 140 000 soʻm')}</Badge>
          </RowLine>
        </ButtonRow>
        <ButtonRow>
          <RowLine end={<Money>52 382,5 CNY</Money>}>
            {w('Фабрика «Хун Ша», павильон 318', '«Xun Sha» fabrikasi, 318-pavilyon')}
          </RowLine>
          <RowLine quiet end={w('45 шт.', '45 dona')}>
            {w('8804 Оверсайз · Молочный', '8804 Oversayz · Sutrang')}
          </RowLine>
        </ButtonRow>
        <ListRow>
          <span className="flex gap-3">
            <span className="min-w-0 flex-1">
              <span className="block text-heading">2512 {w('Классик', 'Klassik')}</span>
              <span className="block text-small text-ink-muted">
                {w('Склад Бектемир', 'Bektemir ombori')} <ArrowRightIcon />{' '}
                {w('Чорсу, ряд 14', 'Chorsu, 14-qator')}
              </span>
            </span>
            <Tally tone="warning" caption={w('осталось', 'qoldi')}>
              120
            </Tally>
          </span>
        </ListRow>
        <ListRow>
          <span className="flex items-center gap-2">
            <ColorDot color="#c2410c" /> {w('Чорсу, ряд 14', 'Chorsu, 14-qator')}
            <ColorDot swatch color="#ffffff" className="ml-4" /> {w('Белый', 'Oq')}
          </span>
        </ListRow>
        <LinkRow to="/customers">
          <span className="flex gap-3">
            <Avatar>{w('АА', 'AA')}</Avatar>
            <span className="min-w-0 flex-1">
              <span className="block">
                <span className="font-semibold">{w('Азиз ака', 'Aziz aka')}</span> ·{' '}
                {w('Ипподром, 214', 'Ippodrom, 214')}
              </span>
              <span className="block text-small text-ink-muted">{w('12 продаж', '12 ta savdo')}</span>
            </span>
          </span>
        </LinkRow>
        <ListRow>
          <span className="flex justify-between gap-3">
            {w('Заметка', 'Izoh')} <span className="text-ink-muted">{w('Нет', 'Yoʻq')}</span>
          </span>
        </ListRow>
        <ButtonRow disabled>{w('Сейчас недоступно', 'Hozir mavjud emas')}</ButtonRow>
      </Band>
      <Band
        title={w('Сотрудники', 'Xodimlar')}
        caption={w('Aziza Textile · 2 активных продавца', 'Aziza Textile · 2 faol sotuvchi')}
        action={
          <Button look="secondary" compact icon={<PlusIcon className="size-5" />}>
            {w('Добавить', 'Qoʻshish')}
          </Button>
        }
        divided
      >
        <ButtonRow>
          <span className="font-semibold">{w('Камола Юсупова', 'Kamola Yusupova')}</span>
        </ButtonRow>
      </Band>
      <Band title="2512" action={<Button look="text">{w('Изменить', 'Oʻzgartirish')}</Button>}>
        <div className="px-4 pb-3">
          <Facts>
            <Fact label={w('Заказано', 'Buyurtma')}>{w('240 шт.', '240 dona')}</Fact>
            <Fact label={w('Получено', 'Qabul qilindi')}>{w('120 шт.', '120 dona')}</Fact>
            <Fact label={w('Недостача', 'Kamomad')}>{w('0 шт.', '0 dona')}</Fact>
          </Facts>
          <ShareBar
            className="mt-2"
            parts={[
              { color: 'cash', share: 0.48 },
              { color: 'warning', share: 0.02 },
            ]}
          />
        </div>
        <Fold title={w('История строки', 'Qator tarixi')} summary={w('1 приёмка', '1 ta qabul')}>
          <p className="px-4 pb-3">27.12.2025 · {w('96 шт.', '96 dona')}</p>
        </Fold>
        <Fold
          defaultOpen
          title={w('Действия со строкой', 'Qator amallari')}
          summary={w('Корректировка и недостача', 'Tuzatish va kamomad')}
        >
          <p className="px-4 pb-3 text-small text-ink-muted">
            <MoneyText>{w('84 CNY/шт. · Баланс 0 CNY', '84 CNY/dona · Balans 0 CNY')}</MoneyText>
          </p>
        </Fold>
      </Band>
      <Band title={w('Пометки', 'Belgilar')} padded>
        <div className="flex flex-wrap gap-2">
          <Badge>{w('Без клиента', 'Mijozsiz')}</Badge>
          <Badge tone="debt">{w('Долг 850 000 сум', 'Qarz 850 000 soʻm')}</Badge>
          <Badge tone="info">{w('Ждет синка', 'Yuborilishi kutilmoqda')}</Badge>
          <Badge tone="danger">{w('Не хватает товара', 'Tovar yetmaydi')}</Badge>
          <Badge tone="warning" icon={<StoreIcon className="size-4" />}>
            36
          </Badge>
          <Badge tone="success" icon={<PackageIcon className="size-4" />}>
            120
          </Badge>
          <Badge small tone="action">
            6
          </Badge>
          <Badge small>{w('ОПТ', 'ULG')}</Badge>
        </div>
      </Band>
      <Disclosure
        title={w('История операций', 'Amallar tarixi')}
        description={w('Продажи, оплаты и возвраты', 'Savdolar, toʻlovlar va qaytarishlar')}
        badge={6}
        defaultOpen
        padded
      >
        {w('Последняя продажа была вчера.', 'Oxirgi savdo kecha boʻlgan.')}
      </Disclosure>
      <Disclosure title={w('Всегда открыто', 'Doim ochiq')} collapsible={false} padded>
        {w('Этот раздел не сворачивается.', 'Bu boʻlim yigʻilmaydi.')}
      </Disclosure>
      <Band>
        <EmptyState
          icon={<Users className="size-7" />}
          title={w('Клиентов пока нет', 'Hozircha mijoz yoʻq')}
          action={<Button look="secondary">{w('Добавить клиента', 'Mijoz qoʻshish')}</Button>}
        >
          {w(
            'Добавьте первого клиента, чтобы продавать в долг.',
            'Qarzga sotish uchun birinchi mijozni qoʻshing.',
          )}
        </EmptyState>
      </Band>
    </>
  );
}
