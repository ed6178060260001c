import type { StaffUser } from '../../domain/records/staff';
import { Avatar } from '../../ui/Avatar';
import { staffInitial } from './staff-people';

interface StaffAvatarProps {
  user: StaffUser;
  large?: boolean;
}

export function StaffAvatar({ user: { displayName, role, isActive }, large }: StaffAvatarProps) {
  const colours = !isActive
    ? 'bg-disabled! text-on-disabled!'
    : role === 'owner'
      ? 'bg-inverse! text-on-inverse!'
      : 'bg-action-tint! text-action-ink!';
  return (
    <Avatar large={large} className={colours}>
      {staffInitial(displayName)}
    </Avatar>
  );
}
