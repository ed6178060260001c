// What is pressed: buttons, choices, chips, steppers, tabs.
import { useState } from 'react';
import { Band } from '../Band';
import { Button, type ButtonProps } from '../Button';
import { Chip, Choice } from '../Choice';
import { IconButton } from '../IconButton';
import { CloseIcon, PlusIcon, ShareIcon, TrashIcon } from '../icons';
import { StepPill, Stepper } from '../Stepper';
import { KitTabs } from './KitTabs';
import { useWords } from './use-words';

const looks = ['primary', 'secondary', 'danger', 'ghost', 'text'] as const satisfies ButtonProps['look'][];

export function KitControls() {
  const w = useWords();
  const [payment, setPayment] = useState('part');
  const [method, setMethod] = useState('cash');
  const [count, setCount] = useState(24);
  const [onlyDebts, setOnlyDebts] = useState(true);
  return (
    <>
      <Band title={w('Кнопки', 'Tugmalar')} padded>
        <div className="grid gap-2">
          {looks.map((look) => (
            <div key={look} className="flex flex-wrap gap-2">
              <Button look={look} icon={<PlusIcon className="size-5" />}>
                {w('Товар', 'Tovar')}
              </Button>
              <Button look={look} disabled>
                {w('Нельзя', 'Mumkin emas')}
              </Button>
              <Button look={look} busy busyLabel={w('Сохраняем…', 'Saqlanmoqda…')}>
                {w('Сохранить', 'Saqlash')}
              </Button>
            </div>
          ))}
          <div className="flex gap-2">
            <IconButton label={w('Удалить', 'Oʻchirish')} className="text-ink-muted">
              <TrashIcon className="size-5" />
            </IconButton>
            <IconButton label={w('Поделиться', 'Ulashish')}>
              <ShareIcon className="size-5" />
            </IconButton>
            <IconButton label={w('Закрыть', 'Yopish')} disabled>
              <CloseIcon className="size-5" />
            </IconButton>
          </div>
        </div>
      </Band>
      <Band title={w('Выбор', 'Tanlov')} padded>
        <div className="grid gap-3">
          <Choice
            label={w('Оплата', 'Toʻlov')}
            options={[
              { value: 'now', label: w('Сразу', 'Darhol') },
              { value: 'part', label: w('Часть', 'Qisman') },
              { value: 'debt', label: w('Долг', 'Qarzga') },
            ]}
            value={payment}
            onChange={setPayment}
          />
          <Choice
            label={w('Способ оплаты', 'Toʻlov usuli')}
            look="chips"
            options={[
              { value: 'cash', label: w('Наличные', 'Naqd') },
              { value: 'card', label: w('Карта', 'Karta') },
              { value: 'transfer', label: w('Перевод', 'Oʻtkazma') },
              { value: 'other', label: w('Другое', 'Boshqa'), disabled: true },
            ]}
            value={method}
            onChange={setMethod}
          />
          <div className="flex flex-wrap gap-2">
            <Chip menu caption={w('Фильтр:', 'Filtr:')} className="flex-1">
              {w('Все клиенты', 'Barcha mijozlar')}
            </Chip>
            <Chip menu caption={w('Сортировка:', 'Saralash:')} className="flex-1">
              {w('Сначала большой долг', 'Qarzi kattasi avval')}
            </Chip>
          </div>
          <div className="flex flex-wrap gap-2">
            <Chip chosen={onlyDebts} onClick={() => setOnlyDebts(!onlyDebts)}>
              {w('С долгом', 'Qarzi bor')}
            </Chip>
            <Chip menu>{w('А–Я', 'A–Z')}</Chip>
            <Chip disabled>{w('Нельзя', 'Mumkin emas')}</Chip>
          </div>
          <div className="flex flex-wrap gap-2">
            {[w('с карманами', 'choʻntakli'), w('длинный рукав', 'uzun yengli')].map((tag) => (
              <Chip
                key={tag}
                removable
                aria-label={w(`Убрать тег «${tag}»`, `«${tag}» tegini olib tashlash`)}
              >
                {tag}
              </Chip>
            ))}
          </div>
        </div>
      </Band>
      <Band title={w('Количество и цена', 'Soni va narxi')} padded>
        <div className="flex flex-wrap items-center justify-between gap-2">
          <Stepper
            decrease={{
              label: w('Меньше', 'Kamaytirish'),
              onClick: () => setCount(count - 1),
              disabled: count === 0,
            }}
            increase={{ label: w('Больше', 'Koʻpaytirish'), onClick: () => setCount(count + 1) }}
          >
            {count} {w('шт.', 'dona')}
          </Stepper>
          <StepPill
            decrease={{
              text: w('−5К', '−5K'),
              label: w('Дешевле на 5 000', '5 000 ga arzon'),
              onClick: () => undefined,
            }}
            increase={{
              text: w('+5К', '+5K'),
              label: w('Дороже на 5 000', '5 000 ga qimmat'),
              onClick: () => undefined,
            }}
          />
          <Stepper
            disabled
            decrease={{ label: w('Меньше', 'Kamaytirish'), onClick: () => undefined }}
            increase={{ label: w('Больше', 'Koʻpaytirish'), onClick: () => undefined }}
          >
            12 {w('шт.', 'dona')}
          </Stepper>
          <Chip compact>{w('+5 пач.', '+5 pachka')}</Chip>
        </div>
      </Band>
      <KitTabs />
    </>
  );
}
