/**
 * Some operations write records that older builds can't read. They open only when every phone of the business
 * runs a build that knows them: the newest one does, and the server no longer serves any that doesn't.
 */
export interface VersionInfo {
  releasedAppVersionCode: number;
  minSupportedAppVersionCode: number;
}

export const supplierPaymentReversalMinVersion = 149;
export const purchaseArchiveMinVersion = 150;
export const customerCreditReturnMinVersion = 195;

export function isClientCapabilityReleased(
  versionInfo: VersionInfo | null | undefined,
  requiredVersionCode: number,
): boolean {
  if (!versionInfo || !Number.isSafeInteger(requiredVersionCode) || requiredVersionCode < 1) return false;
  return (
    versionInfo.releasedAppVersionCode >= requiredVersionCode &&
    versionInfo.minSupportedAppVersionCode >= requiredVersionCode
  );
}
