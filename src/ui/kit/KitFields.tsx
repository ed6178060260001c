// What is typed into.
import { Eye, Lock, Mail } from 'lucide-react';
import { useState } from 'react';
import { AmountField } from '../AmountField';
import { Band } from '../Band';
import { Field, TextAreaField } from '../Field';
import { IconButton } from '../IconButton';
import { SearchField } from '../SearchField';
import { useWords } from './use-words';

export function KitFields() {
  const w = useWords();
  const [query, setQuery] = useState('');
  const [found, setFound] = useState('Классик');
  const [note, setNote] = useState(w('Заберёт завтра утром', 'Ertaga ertalab olib ketadi'));
  const currency = w('сум', 'soʻm');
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
        <Field label={w('Пачка', 'Pachka')} unit={w('шт.', 'dona')} inputMode="numeric" defaultValue="12" />
        <AmountField
          label={w('Получено сейчас', 'Hozir olindi')}
          note={w('Оплата клиента', 'Mijoz toʻlovi')}
          currency={currency}
          defaultValue="5000000"
        />
        <AmountField inline label={w('Скидка', 'Chegirma')} currency={currency} placeholder="0" />
        <AmountField
          inline
          label="Doziv"
          currency={currency}
          defaultValue="12 0"
          error={w('Введите сумму цифрами.', 'Summani raqamlar bilan kiriting.')}
        />
        <TextAreaField
          label={w('Заметка', 'Izoh')}
          value={note}
          onChange={(event) => setNote(event.target.value)}
          maxLength={40}
        />
        <Field label={w('Закрыто', 'Yopiq')} disabled defaultValue={w('Чорсу, ряд 14', 'Chorsu, 14-qator')} />
      </div>
    </Band>
  );
}
