// Rows of lists, badges, folding sections, empty lists.
import { Users } from 'lucide-react';
import { Avatar } from '../Avatar';
import { Badge } from '../Badge';
import { Band } from '../Band';
import { Button } from '../Button';
import { Disclosure } from '../Disclosure';
import { EmptyState } from '../EmptyState';
import { PackageIcon, StoreIcon } from '../icons';
import { ButtonRow, LinkRow, ListRow } from '../ListRow';
import { Money } from '../Money';
import { useWords } from './use-words';

export function KitLists() {
  const w = useWords();
  const sum = (amount: string) => `${amount} ${w('сум', 'soʻm')}`;
  return (
    <>
      <Band title={w('Продажи', 'Savdolar')} note={w('14 продаж', '14 ta savdo')} divided>
        <ButtonRow chevron="down" aria-expanded={false}>
          <span className="flex flex-wrap items-baseline justify-between gap-x-3">
            <span className="font-semibold">{w('Азиз ака', 'Aziz aka')}</span>
            <Money className="ml-auto">{sum('11 140 000')}</Money>
          </span>
          <span className="flex flex-wrap items-center justify-between gap-x-3 text-small text-ink-muted">
            <Badge tone="debt">{w('Долг 6 140 000 сум', 'Qarz 6 140 000 soʻm')}</Badge>
            <span className="ml-auto">14:32</span>
          </span>
        </ButtonRow>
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
