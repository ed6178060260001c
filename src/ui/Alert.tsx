// A message box where the matter is: what went wrong or needs care, and one button that helps.
import { CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { classNames, errorBoxStyle, infoBoxStyle, successBoxStyle, warningBoxStyle } from './styles';

const looks = {
  danger: { box: errorBoxStyle, Icon: CircleAlert },
  warning: { box: warningBoxStyle, Icon: TriangleAlert },
  success: { box: successBoxStyle, Icon: CircleCheck },
  info: { box: infoBoxStyle, Icon: Info },
};

export interface AlertProps extends ComponentProps<'div'> {
  tone?: keyof typeof looks;
  /** A secondary button under the text. */
  action?: ReactNode;
}

export function Alert({ tone = 'danger', action, className, children, ...box }: AlertProps) {
  const { box: boxStyle, Icon } = looks[tone];
  return (
    <div
      role={tone === 'danger' ? 'alert' : 'status'}
      {...box}
      className={classNames(boxStyle, 'flex items-start gap-3', className)}
    >
      <Icon className="size-5" />
      <div className="min-w-0 flex-1">
        {children}
        {action && <div className="mt-3">{action}</div>}
      </div>
    </div>
  );
}
