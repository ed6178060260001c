// The office: reports for the owner, the settings alone for everybody else, whose phone then reads no report.
import { useCurrentCapabilities } from '../session/use-current-capabilities';
import { OwnerReportsPage } from './OwnerReportsPage';
import { SettingsPanel } from './settings/SettingsPanel';

export function SettingsPage() {
  const { isOwner } = useCurrentCapabilities();
  return isOwner ? <OwnerReportsPage /> : <SettingsPanel isOwner={false} />;
}
