// Words that steer a message or mean nothing in it.

import type { AttributeGroup } from '../../../../catalog/attributes/product-attributes';
import type { GarmentType } from '../../../../domain/records/products';
import { listItems } from './chat-text';
import { intentPhraseWords } from './intents';

export const groupNameWords = wordMap<AttributeGroup>({
  season: 'сезон сезона сезоны сезонность mavsum mavsumi mavsumni',
  garmentType: 'тип типа turi turini',
  cut: 'фасон фасона фасоны крой кроя fason fasoni fasonni',
  fabric: 'ткань ткани тканью материал материала mato matosi matoni',
  details: 'детали деталь деталей деталями detallar detallari',
  style: 'стиль стиля uslub uslubi uslubni',
  size: 'размер размеры размера размеров ростовка ростовку ростовки razmer razmeri razmerni oʻlcham oʻlchami oʻlchamni',
});

export const garmentTypeWords = wordMap<GarmentType>({
  pants: 'брюки брюк брючки штаны леггинсы легинсы лосины shim shimlar',
  jeans: 'джинсы jinsi',
  shorts: 'шорты шортики shortik',
  skirt: 'юбка юбки yubka',
  dress: 'платье платья сарафан sarafan',
  shirt: 'рубашка рубашки сорочка блузка блузки',
  tshirt: 'футболка футболки майка майки futbolka',
  sweater: 'кофта кофты свитер свитеры джемпер водолазка водолазки kofta sviter',
  hoodie: 'худи толстовка xudi',
  jacket: 'куртка куртки ветровка kurtka',
  coat: 'пальто плащ шуба шубы palto',
  puffer: 'пуховик пуховики puxovik',
  suit: 'костюм костюмы kostyum',
  blazer: 'пиджак жакет pidjak',
  vest: 'жилет жилетка jilet',
  overalls: 'комбинезон kombinezon',
  pajamas: 'пижама пижамы pijama',
});

/** A word that begins with one of these is that garment, not a misspelt value. */
export const longGarmentTypeWords = [...garmentTypeWords.keys()].filter((word) => word.length >= 5);

/** They look like values, but are none. */
export const notAttributeWords = wordSet(
  'лента ленты ленту трубка трубки трубку крепкий крепкие крепко крепкая момент моменты прямо пряморуко ' +
    'летать летают',
);

/** Up to two words before a value they take it away. */
export const negationWords = wordSet(
  'не ни без убери убрать удали удалить кроме нету уберите вместо отмени отменить',
);
/** Right after a value they take it away. */
export const absenceWords = wordSet('нет нету отсутствует emas yoʻq yuq');
/** After "не" they take away the value before. */
export const suitabilityWords = wordSet(
  'пойдут пойдет подходят подходит подойдут подойдет нужен нужна нужно нужны надо будет бывает носят ' +
    'годятся годится идут идет',
);
export const alsoWords = wordSet('тоже также еще плюс добавь добавить ham yana');
export const changeWords = wordSet(
  'поменяй поменять замени заменить измени изменить исправь исправить смени сменить другая другой другие ' +
    'другое выбрать выбери oʻzgartir almashtir boshqa',
);
export const questionWords = wordSet(
  'какие какой какая какое что покажи список варианты qanday qanaqa qaysi',
);

/** They leave nothing beside what they name. */
export const onlyWords = wordSet('только лишь faqat');

/** Variants have the colours; the chat doesn't ask for them. */
const colourWords = wordSet(
  'черный черные черная белый белые белая серый серые серая бежевый бежевые бежевая синий синие синяя ' +
    'коричневый коричневые хаки капучино графит голубой голубые зеленый зеленые красный красные розовый ' +
    'розовые бордовый бордовые молочный кофе кофейный айвори айвари темный темные светлый светлые т св ' +
    'беж грей',
);

const tagChatStopWords = wordSet(
  'а и но или да нет не ни на в во с со к ко по о об от до за из у для при про под над без это эти этот ' +
    'эта то тот та те так такой такие такая тоже также еще уже вот ну вроде типа короче наверное наверно ' +
    'может можно нужно надо будет есть был была были как какой какие какая какое где когда очень совсем ' +
    'почти просто хорошо нормально норм отлично подходит пойдет пусть их они он она мы я ты вы нас вас мне ' +
    'товар товары товара модель модели моделька модельки брюки брюк брючки штаны штанишки шт штук штуки ' +
    'пачка пачке пачки пачку цена сум размерный ряд ряда цвет цвета женские женский женская мужские мужской ' +
    'детские все весь вся плюс минус добавь добавить поставь поставить запиши записать сделай сделать ' +
    'сделаю сделаем тут там здесь бывает бывают подойдет подойдут носить носят лет год года только лишь ' +
    'именно скорее вообще конечно думаю кажется получается значит лучше больше меньше чуть немного слегка ' +
    'идет идут пойдут сойдут подходят годятся годится одевать надевать покупают берут продаются продается ' +
    'клиенты клиентам люди время погода погоду ли же бы этого этой этом его ее них стоп талия талии талией ' +
    'талию посадка посадки посадкой бедра бедер бедро колена колен спасибо пожалуйста понятно понял поняла ' +
    'спс пасиб ладно рахмат rahmat raxmat iltimos shim shimlar ham va bu uchun yoki kerak tovar hammasi bor joyida',
);

const silentWords: readonly ReadonlySet<string>[] = [
  tagChatStopWords,
  colourWords,
  negationWords,
  absenceWords,
  suitabilityWords,
  alsoWords,
  changeWords,
  questionWords,
  onlyWords,
  intentPhraseWords,
];

/** Part of any sentence: nothing to ask about. */
export function isSilentWord(word: string): boolean {
  return word.length < 2 || /^\p{N}+$/u.test(word) || silentWords.some((words) => words.has(word));
}

export function wordSet(list: string): ReadonlySet<string> {
  return new Set(listItems(list, ' '));
}

function wordMap<Value extends string>(
  lists: Readonly<Partial<Record<Value, string>>>,
): ReadonlyMap<string, Value> {
  return new Map(
    (Object.entries(lists) as [Value, string][]).flatMap(([value, list]) =>
      [...wordSet(list)].map((word) => [word, value] as const),
    ),
  );
}
