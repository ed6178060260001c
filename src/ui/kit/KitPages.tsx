// The frame of a page in its four states, and the list of a page, which is as long as it likes.
import { Package } from 'lucide-react';
import { useState } from 'react';
import { Band } from '../Band';
import { Choice } from '../Choice';
import { EmptyState } from '../EmptyState';
import { ListRow } from '../ListRow';
import { ListLoadingState } from '../loading';
import { Money } from '../Money';
import { PageFrame } from '../PageFrame';
import { PageHeader } from '../PageHeader';
import { VirtualRows } from '../VirtualRows';
import { useWords } from './use-words';

type State = 'loading' | 'failed' | 'empty' | 'content';

const products = Array.from({ length: 3_000 }, (_, index) => index + 1);

export function KitPages() {
  const w = useWords();
  const [state, setState] = useState<State>('content');
  const data = { loading: undefined, failed: undefined, empty: [], content: products }[state];
  return (
    <PageFrame
      header={
        <>
          <PageHeader title={w('Товары', 'Tovarlar')} status={w('Страница', 'Sahifa')} />
          <Choice<State>
            label={w('Состояние страницы', 'Sahifa holati')}
            look="chips"
            onPage
            className="px-4 pb-3"
            options={[
              { value: 'loading', label: w('Читает', 'Oʻqiyapti') },
              { value: 'failed', label: w('Ошибка', 'Xato') },
              { value: 'empty', label: w('Пусто', 'Boʻsh') },
              { value: 'content', label: w('Список', 'Roʻyxat') },
            ]}
            value={state}
            onChange={setState}
          />
        </>
      }
      data={data}
      loading={
        <ListLoadingState
          title={w('Загружаем каталог', 'Katalog yuklanmoqda')}
          detail={w('Читаем товары и остатки.', 'Tovarlar va qoldiqlar oʻqilmoqda.')}
        />
      }
      error={
        state === 'failed' && w('Не удалось загрузить сотрудников.', 'Xodimlar roʻyxatini yuklab boʻlmadi.')
      }
      onRetry={() => setState('loading')}
      empty={
        data?.length === 0 && (
          <EmptyState
            icon={<Package className="size-7" />}
            title={w('Товаров пока нет', 'Hozircha tovar yoʻq')}
          />
        )
      }
    >
      {(numbers) => (
        <Band>
          <VirtualRows
            items={numbers}
            keyOf={String}
            estimateHeight={() => 49}
            resetKey={w('товары', 'tovarlar')}
          >
            {(number) => (
              <ListRow className="border-b border-line">
                <span className="flex justify-between gap-3">
                  <span>{w(`Товар ${number}`, `${number}-tovar`)}</span>
                  <Money>{`${number % 50} ${w('шт.', 'dona')}`}</Money>
                </span>
              </ListRow>
            )}
          </VirtualRows>
        </Band>
      )}
    </PageFrame>
  );
}
