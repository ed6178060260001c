export const onboardingMessagesRu = {
  'mobileOnboarding.welcome.title': 'Быстрое обучение',
  'mobileOnboarding.welcome.heroTitle': 'Покажем, где что нажимать',
  'mobileOnboarding.welcome.owner.description':
    'За пару минут покажем настоящие экраны продажи, товаров, склада, закупа и клиентов. Обучение только подсвечивает кнопки: ничего не оформляет и не записывает за вас.',
  'mobileOnboarding.welcome.seller.description':
    'За пару минут покажем настоящие экраны продажи и клиентов. Обучение только подсвечивает кнопки: ничего не оформляет и не записывает за вас.',
  'mobileOnboarding.welcome.owner.repeat':
    'Обучение идёт поверх вашего рабочего экрана: подсветим синхронизацию, продажу, товары, склады, закуп, клиентов и отчёты.',
  'mobileOnboarding.welcome.seller.repeat':
    'Обучение идёт поверх вашего рабочего экрана: подсветим синхронизацию, продажу, смену и клиентов.',
  'mobileOnboarding.welcome.noActions':
    'Никакие продажи, оплаты, закупки и складские действия не создаются автоматически.',
  'mobileOnboarding.welcome.canSkip': 'Можно пропустить, если нужно сразу работать.',
  'mobileOnboarding.targetMissing':
    'Этот элемент сейчас не виден на экране, но шаг можно продолжить. Такое бывает, если раздел еще загружается или доступ ограничен ролью.',
  'mobileOnboarding.action.skip': 'Пропустить',
  'mobileOnboarding.action.start': 'Начать обучение',
  'mobileOnboarding.action.back': 'Назад',
  'mobileOnboarding.action.next': 'Далее',
  'mobileOnboarding.action.done': 'Готово',

  'mobileOnboarding.step.syncStatus.eyebrow': '1. Безопасность данных',
  'mobileOnboarding.step.syncStatus.title': 'Сначала смотри на синхронизацию',
  'mobileOnboarding.step.syncStatus.body':
    'Зелёная точка: всё отправлено. Жёлтая: изменения ждут отправки. Красная: нет интернета или ошибка, нажмите на неё и увидите, что делать.',
  'mobileOnboarding.step.syncStatus.hint':
    'Без интернета ничего не теряется: телефон всё хранит и отправит позже.',

  'mobileOnboarding.step.todaySummary.eyebrow': '2. Рабочий день',
  'mobileOnboarding.step.todaySummary.title': 'Главная показывает состояние дня',
  'mobileOnboarding.step.todaySummary.body':
    'Здесь деньги за день, продажи, возвраты, расходы и последние операции.',

  'mobileOnboarding.step.operationsNav.eyebrow': '3. Касса',
  'mobileOnboarding.step.operationsNav.title': 'Операции - место для быстрых продаж',
  'mobileOnboarding.step.operationsNav.body': 'В этой вкладке весь день оформляют продажи.',

  'mobileOnboarding.step.saleWorkbench.eyebrow': '4. Черновик продажи',
  'mobileOnboarding.step.saleWorkbench.title': 'Сначала продажа — только черновик',
  'mobileOnboarding.step.saleWorkbench.body':
    'Пока продажа не оформлена, её можно менять как угодно. Остатки и долг изменятся только после оформления.',

  'mobileOnboarding.step.saleCustomer.eyebrow': '5. Клиент',
  'mobileOnboarding.step.saleCustomer.title': 'Выберите, кому продаёте',
  'mobileOnboarding.step.saleCustomer.body':
    'С клиентом продажа попадёт в его историю, и её можно оформить в долг.',
  'mobileOnboarding.step.saleCustomer.hint': 'Для быстрой разовой продажи клиента можно не указывать.',

  'mobileOnboarding.step.saleProducts.eyebrow': '6. Товары',
  'mobileOnboarding.step.saleProducts.title': 'Добавьте товары поиском или голосом',
  'mobileOnboarding.step.saleProducts.body':
    'Потом поправьте количество, цену и пачки прямо в строке товара.',

  'mobileOnboarding.step.saleFinalize.eyebrow': '7. Финализация',
  'mobileOnboarding.step.saleFinalize.title': 'Перед оформлением проверьте сумму',
  'mobileOnboarding.step.saleFinalize.body':
    'Сверьте итог и способ оплаты с клиентом, и только потом оформляйте продажу.',
  'mobileOnboarding.step.saleFinalize.hint': 'Обучение ничего не оформляет и не создаёт пробных продаж.',

  'mobileOnboarding.step.productsNav.eyebrow': '8. Каталог',
  'mobileOnboarding.step.productsNav.title': 'Все товары — в этой вкладке',
  'mobileOnboarding.step.productsNav.body': 'Здесь модели, цвета, размеры, цены, себестоимость и остатки.',

  'mobileOnboarding.step.productsToolbar.eyebrow': '9. Управление товаром',
  'mobileOnboarding.step.productsToolbar.title': 'Поиск и главные действия с товаром',
  'mobileOnboarding.step.productsToolbar.body':
    'Ищите по названию, цвету и размеру. Отсюда же добавляют товар, принимают приход и открывают склады и закуп.',

  'mobileOnboarding.step.productsStorage.eyebrow': '10. Склады',
  'mobileOnboarding.step.productsStorage.title': 'Где лежит товар',
  'mobileOnboarding.step.productsStorage.body':
    'Отсюда открываются места хранения и карта склада. Остаток меняют только приход, перенос, продажа, возврат и корректировка.',

  'mobileOnboarding.step.productsPurchases.eyebrow': '11. Закуп',
  'mobileOnboarding.step.productsPurchases.title': 'У закупа свой экран',
  'mobileOnboarding.step.productsPurchases.body': 'Там закупы, поставщики, карго и приёмка товара.',

  'mobileOnboarding.step.purchasesWorkflow.eyebrow': '12. Работа с закупом',
  'mobileOnboarding.step.purchasesWorkflow.title': 'Закуп идёт по вкладкам: от заказа до приёмки',
  'mobileOnboarding.step.purchasesWorkflow.body':
    'Новый закуп не меняет остатки. Товар появится в наличии, когда вы его примете.',
  'mobileOnboarding.step.purchasesWorkflow.hint': 'Обучение не создаёт закупов и приёмок.',

  'mobileOnboarding.step.customers.eyebrow': '13. Клиенты',
  'mobileOnboarding.step.customers.title': 'Покупки, оплаты и долги — вместе',
  'mobileOnboarding.step.customers.body':
    'Найдите клиента и увидите, что он купил, сколько заплатил и сколько должен.',

  'mobileOnboarding.step.ownerCabinet.eyebrow': '14. Кабинет владельца',
  'mobileOnboarding.step.ownerCabinet.title': 'Отчёты, прибыль и сотрудники',
  'mobileOnboarding.step.ownerCabinet.body':
    'Здесь отчёты, прибыль, расходы и сотрудники. Отсюда же можно повторить обучение.',

  'mobileOnboarding.step.finish.eyebrow': 'Готово',
  'mobileOnboarding.step.finish.title': 'Можно работать',
  'mobileOnboarding.step.finish.body':
    'Черновики меняйте свободно. Оформленные продажи, оплаты и движения товара — это учёт: они остаются в истории.',
  'mobileOnboarding.step.finish.hint': 'Обучение можно повторить из кабинета владельца.',

  'mobileOnboarding.step.sellerTodaySummary.eyebrow': '7. Смена',
  'mobileOnboarding.step.sellerTodaySummary.title': 'Последние продажи и ход дня',
  'mobileOnboarding.step.sellerTodaySummary.body':
    'На главной видны последние продажи и ход дня. Если есть ошибка синхронизации, сначала нажмите на точку вверху.',

  'mobileOnboarding.step.sellerCustomers.eyebrow': '8. Клиенты',
  'mobileOnboarding.step.sellerCustomers.title': 'Добавьте постоянных покупателей',
  'mobileOnboarding.step.sellerCustomers.body':
    'Лучше сделать это до продажи: тогда владелец увидит историю и долг клиента.',

  'mobileOnboarding.step.sellerFinish.eyebrow': 'Готово',
  'mobileOnboarding.step.sellerFinish.title': 'Можно продавать',
  'mobileOnboarding.step.sellerFinish.body':
    'Соберите черновик, проверьте клиента и сумму, потом оформляйте. Без интернета продажа отправится позже.',
} as const;
