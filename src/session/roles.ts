import type { UserRole } from '../domain/records/app-settings';
import type { AuthSession } from '../domain/records/session';

const sellerMay = {
  canViewToday: true,
  canViewReports: false,
  canViewCosts: false,
  canManageProducts: false,
  canViewCustomerBalances: true,
  canViewCustomerListMetrics: false,
  canCreateCustomers: true,
  canViewCustomerDetails: true,
  canEditCustomers: false,
  canRecordPayments: true,
  canVoidPayments: false,
  canReceiveInventory: false,
  canAdjustInventory: false,
  canTransferInventory: true,
  canDirectTransferInventory: false,
  canViewInventoryLocations: true,
  canCreateInventoryLocations: false,
  canVoidSales: true,
  canCreateExpenses: false,
  canManageExpenseCategories: false,
  canDeleteExpenses: false,
};

export type Capability = keyof typeof sellerMay;

export interface RoleCapabilities extends Readonly<Record<Capability, boolean>> {
  readonly role: UserRole;
  readonly isOwner: boolean;
  readonly isSeller: boolean;
  /** Where this role starts, and where it is sent from pages that it may not open. */
  readonly defaultRoute: '/' | '/sales/new';
}

const ownerMay = Object.fromEntries(Object.keys(sellerMay).map((name) => [name, true])) as Record<
  Capability,
  boolean
>;

const capabilitiesByRole: Record<UserRole, Omit<RoleCapabilities, 'role' | 'isOwner' | 'isSeller'>> = {
  owner: { ...ownerMay, defaultRoute: '/' },
  seller: { ...sellerMay, defaultRoute: '/sales/new' },
};

export function capabilitiesForRole(role: UserRole): RoleCapabilities {
  return { ...capabilitiesByRole[role], role, isOwner: role === 'owner', isSeller: role === 'seller' };
}

/** Without a server the phone works on demo data, and whoever holds it is the owner. */
export function resolveSessionRole(
  session: AuthSession | null | undefined,
  remoteEnabled: boolean,
): UserRole {
  if (!remoteEnabled) return 'owner';
  return session?.user.role ?? 'seller';
}
