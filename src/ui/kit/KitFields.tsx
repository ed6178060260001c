// What is typed into.
import { Eye, Lock, Mail } from 'lucide-react';
import { useState } from 'react';
import { readNumber } from '../../domain/format/typed-numbers';
import { Band } from '../Band';
import { Button } from '../Button';
import { Columns } from '../Columns';
import { DateInputField } from '../DateInputField';
import { Field, TextAreaField } from '../Field';
import { IconButton } from '../IconButton';
import { useLocale } from '../LocaleProvider';
import { NumberField } from '../NumberField';
import { SearchField } from '../SearchField';
import { SelectField } from '../SelectField';
import { useRecordForm } from '../use-record-form';
import { useWords } from './use-words';

export function KitFields() {
  return (
    <>
      <TextFields />
      <NumberFields />
      <DaysAndLists />
    </>
  );
}

function TextFields() {
  const w = useWords();
  const [query, setQuery] = useState('');
  const [found, setFound] = useState('Классик');
  const [note, setNote] = useState(w('Заберёт завтра утром', 'Ertaga ertalab olib ketadi'));
  return (
    <Band title={w('Поля', 'Maydonlar')} padded>
      <div className="grid gap-3">
        <SearchField label={w('Имя, магазин, тел.', 'Ism, doʻkon, tel.')} value={query} onChange={setQuery} />
        <SearchField
          label={w('Название, цвет или размер', 'Nomi, rangi yoki oʻlchami')}
          value={found}
          onChange={setFound}
        />
        <Field
          label="Email"
          type="email"
          icon={<Mail className="size-5" />}
          placeholder="kamola@mabrel.example"
        />
        <Field
          label={w('Пароль', 'Parol')}
          type="password"
          icon={<Lock className="size-5" />}
          defaultValue="secret"
          error={w('Пароль не подходит.', 'Parol toʻgʻri kelmadi.')}
          action={
            <IconButton label={w('Показать пароль', 'Parolni koʻrsatish')}>
              <Eye className="size-5" />
            </IconButton>
          }
        />
        <TextAreaField label={w('Заметка', 'Izoh')} value={note} onText={setNote} maxLength={40} />
        <Field label={w('Закрыто', 'Yopiq')} disabled defaultValue={w('Чорсу, ряд 14', 'Chorsu, 14-qator')} />
      </div>
    </Band>
  );
}

function NumberFields() {
  const w = useWords();
  const { fields, change } = useRecordForm(() => ({
    packs: '10',
    loose: '',
    received: '5000000',
    discount: '',
    debt: '12 0',
    price: '84',
    rate: '7.05',
    white: '48',
  }));
  const sum = w('сум', 'soʻm');
  const pieces = w('шт.', 'dona');
  const { locale } = useLocale();
  return (
    <Band title={w('Числа', 'Sonlar')} padded>
      <div className="grid gap-3">
        <Columns>
          <NumberField
            label={w('Полных пачек', 'Toʻliq pachkalar')}
            unit={`× 12 ${pieces}`}
            value={fields.packs}
            onText={(packs) => change({ packs })}
          />
          <NumberField
            label={w('Разбитые шт.', 'Alohida dona')}
            unit={pieces}
            placeholder="0"
            value={fields.loose}
            onText={(loose) => change({ loose })}
          />
        </Columns>
        <NumberField
          kind="money"
          label={w('Получено сейчас', 'Hozir olindi')}
          note={w('Оплата клиента', 'Mijoz toʻlovi')}
          unit={sum}
          value={fields.received}
          onText={(received) => change({ received })}
        />
        <NumberField
          kind="money"
          labelAt="side"
          label={w('Скидка', 'Chegirma')}
          note={w('На весь чек, не больше суммы товаров.', 'Butun chekka, tovarlar summasidan oshmaydi.')}
          unit={sum}
          placeholder="0"
          value={fields.discount}
          onText={(discount) => change({ discount })}
        />
        <NumberField
          labelAt="side"
          label="Doziv"
          unit={sum}
          value={fields.debt}
          error={readNumber(fields.debt, 'whole', locale).error}
          onText={(debt) => change({ debt })}
        />
        <NumberField
          kind="decimal"
          labelAt="wideSide"
          label={w('Цена товара (валюта поставщика)', 'Tovar narxi (yetkazib beruvchi valyutasi)')}
          unit="CNY"
          value={fields.price}
          onText={(price) => change({ price })}
        />
        <NumberField
          kind="positiveDecimal"
          labelAt="wideSide"
          label={w('Курс USD / валюта поставщика', 'USD kursi / yetkazib beruvchi valyutasi')}
          prefix="1 USD ="
          unit="CNY"
          value={fields.rate}
          onText={(rate) => change({ rate })}
        />
        <div className="flex items-center gap-3">
          <span className="min-w-0 flex-1 font-medium">{w('Белый', 'Oq')}</span>
          <NumberField
            compact
            label={w('Количество: белый', 'Soni: oq')}
            className="w-26"
            unit={pieces}
            placeholder="0"
            value={fields.white}
            onText={(white) => change({ white })}
          />
        </div>
      </div>
    </Band>
  );
}

function DaysAndLists() {
  const w = useWords();
  const [day, setDay] = useState('2026-01-05');
  const [place, setPlace] = useState<'bektemir' | 'seven' | null>(null);
  return (
    <Band title={w('Дни и списки', 'Kunlar va roʻyxatlar')} padded>
      <div className="grid gap-3">
        <DateInputField label={w('Дата закупа', 'Xarid sanasi')} value={day} onChange={setDay} />
        <DateInputField
          labelAt="wideSide"
          label={w('Дата приёма', 'Qabul sanasi')}
          value=""
          error={w('Укажите дату.', 'Sanani koʻrsating.')}
          onChange={setDay}
        />
        <SelectField
          label={w('Куда записать остаток', 'Qoldiq qayerga yozilsin')}
          placeholder={w('Выберите место', 'Joyni tanlang')}
          options={[
            { value: 'bektemir', label: w('Склад Бектемир', 'Bektemir ombori') },
            { value: 'seven', label: w('Контейнер 7', '7-konteyner') },
          ]}
          value={place}
          onChange={setPlace}
        />
        <Columns>
          <Button look="secondary">{w('Приход', 'Kirim')}</Button>
          <Button look="secondary">{w('Корректировка', 'Tuzatish')}</Button>
        </Columns>
      </div>
    </Band>
  );
}
