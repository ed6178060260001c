import type { UserRole } from '../../domain/records/app-settings';
import type { UiLocale } from '../../domain/text/translate';
import { type OnboardingTextKey, translateOnboardingText } from './onboarding-texts';

type CopyName = OnboardingTextKey extends infer Key
  ? Key extends `mobileOnboarding.step.${infer Name}.title`
    ? Name
    : never
  : never;

interface TourStepData {
  id: string;
  /** The path that has to be open. */
  route?: string;
  /** The control to point at, as a selector. */
  target?: string;
  copyName: CopyName;
  ownerOnly?: true;
  sellerOnly?: true;
}

export interface TourStep extends Omit<TourStepData, 'copyName'> {
  eyebrow: string;
  title: string;
  body: string;
  hint?: string;
}

/** The screen that owns the control carries the anchor as `data-tour`. */
const anchor = (name: string) => `[data-tour="${name}"]`;

const syncStatus: TourStepData = {
  id: 'sync-status',
  target: anchor('mobile-sync-status'),
  copyName: 'syncStatus',
};

const saleSteps: readonly TourStepData[] = [
  { id: 'operations-nav', target: anchor('mobile-nav-operations'), copyName: 'operationsNav' },
  {
    id: 'sale-workbench',
    route: '/sales/new',
    target: anchor('mobile-sale-workbench'),
    copyName: 'saleWorkbench',
  },
  {
    id: 'sale-customer',
    route: '/sales/new',
    target: anchor('mobile-sale-customer'),
    copyName: 'saleCustomer',
  },
  {
    id: 'sale-products',
    route: '/sales/new',
    target: anchor('mobile-sale-products'),
    copyName: 'saleProducts',
  },
  { id: 'sale-finalize', route: '/sales/new', copyName: 'saleFinalize' },
];

export const ownerTourSteps: readonly TourStepData[] = [
  syncStatus,
  { id: 'today-summary', route: '/', target: anchor('mobile-today-summary'), copyName: 'todaySummary' },
  ...saleSteps,
  {
    id: 'products-nav',
    target: anchor('mobile-nav-products'),
    copyName: 'productsNav',
    ownerOnly: true,
  },
  {
    id: 'products-toolbar',
    route: '/products',
    target: anchor('mobile-products-toolbar'),
    copyName: 'productsToolbar',
    ownerOnly: true,
  },
  {
    id: 'products-storage',
    route: '/products',
    target: anchor('mobile-products-storage'),
    copyName: 'productsStorage',
    ownerOnly: true,
  },
  {
    id: 'products-purchases',
    route: '/products',
    target: anchor('mobile-products-purchases'),
    copyName: 'productsPurchases',
    ownerOnly: true,
  },
  {
    id: 'purchases-workflow',
    route: '/purchases',
    target: anchor('mobile-purchases-tabs'),
    copyName: 'purchasesWorkflow',
    ownerOnly: true,
  },
  {
    id: 'customers',
    route: '/customers',
    target: anchor('mobile-customers-toolbar'),
    copyName: 'customers',
  },
  {
    id: 'owner-cabinet',
    route: '/settings',
    target: anchor('mobile-owner-settings'),
    copyName: 'ownerCabinet',
    ownerOnly: true,
  },
  { id: 'finish', copyName: 'finish' },
];

export const sellerTourSteps: readonly TourStepData[] = [
  syncStatus,
  ...saleSteps,
  {
    id: 'seller-today-summary',
    route: '/',
    target: anchor('mobile-today-summary'),
    copyName: 'sellerTodaySummary',
    sellerOnly: true,
  },
  {
    id: 'seller-customers',
    route: '/customers',
    target: anchor('mobile-customers-toolbar'),
    copyName: 'sellerCustomers',
    sellerOnly: true,
  },
  { id: 'seller-finish', route: '/sales/new', copyName: 'sellerFinish', sellerOnly: true },
];

const hintKeys: Partial<Record<CopyName, OnboardingTextKey>> = {
  syncStatus: 'mobileOnboarding.step.syncStatus.hint',
  saleCustomer: 'mobileOnboarding.step.saleCustomer.hint',
  saleFinalize: 'mobileOnboarding.step.saleFinalize.hint',
  purchasesWorkflow: 'mobileOnboarding.step.purchasesWorkflow.hint',
  finish: 'mobileOnboarding.step.finish.hint',
};

export function tourStepsForRole(role: UserRole, locale: UiLocale = 'ru'): TourStep[] {
  const steps = role === 'owner' ? ownerTourSteps : sellerTourSteps;
  return steps.map(({ copyName, ...step }) => {
    const hintKey = hintKeys[copyName];
    return {
      ...step,
      eyebrow: translateOnboardingText(locale, `mobileOnboarding.step.${copyName}.eyebrow`),
      title: translateOnboardingText(locale, `mobileOnboarding.step.${copyName}.title`),
      body: translateOnboardingText(locale, `mobileOnboarding.step.${copyName}.body`),
      ...(hintKey && { hint: translateOnboardingText(locale, hintKey) }),
    };
  });
}
