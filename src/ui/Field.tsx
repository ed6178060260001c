// A field for text with everything around it: icon, unit, counter and error. Native attributes go to the input.
import { type ChangeEvent, type ComponentProps, type ReactNode, useId, type WheelEvent } from 'react';
import { truncateText } from '../domain/text/truncate-text';
import { describedBy, FieldFrame, type FieldLabel, InsideField } from './FieldFrame';
import { isForeignCurrency, MoneyText } from './Money';
import { classNames, fieldInputStyle } from './styles';
import { TextLimitHint } from './TextLimitHint';
import { useFieldProblem } from './use-field-problem';
import { useProposedNumber } from './use-proposed-number';

interface TextParts extends FieldLabel {
  /** Typing ends there, and the counter under the field shows how far it is. */
  maxLength?: number;
  hasCounter?: boolean;
  /** The typed text, never longer than the limit. */
  onText?: (text: string) => void;
}

export interface FieldProps extends TextParts, Omit<ComponentProps<'input'>, 'maxLength' | 'prefix'> {
  icon?: ReactNode;
  /** Stands in the field before what is typed («1 USD =»). */
  prefix?: string;
  /** Stands in the field at its right end («шт.»). */
  unit?: string;
  /** A 44 px button at the right end, an IconButton. */
  action?: ReactNode;
  inputClassName?: string;
}

export function Field({
  label,
  labelAt,
  note,
  error: ownError,
  maxLength,
  hasCounter = true,
  onText,
  icon,
  prefix,
  unit,
  action,
  inputClassName,
  className,
  style,
  ...input
}: FieldProps) {
  const ownId = useId();
  const id = input.id ?? ownId;
  const { error, onInvalid } = useFieldProblem(input.value, ownError);
  const proposal = useProposedNumber(input);
  return (
    <FieldFrame id={id} label={label} labelAt={labelAt} note={note} error={error} className={className}>
      {icon && <InsideField className="ml-3.5 text-ink-faint">{icon}</InsideField>}
      {prefix && (
        <InsideField className="ml-3.5 text-small text-ink-muted">
          <MoneyText>{prefix}</MoneyText>
        </InsideField>
      )}
      <input
        {...input}
        {...proposal}
        id={id}
        maxLength={maxLength}
        onInvalid={onInvalid}
        onChange={textHandler(input.onChange, onText, maxLength)}
        onWheel={input.type === 'number' ? scrollPast : undefined}
        aria-invalid={error ? true : input['aria-invalid']}
        aria-describedby={describedBy(id, input['aria-describedby'])}
        style={{ paddingLeft: roomFor(prefix), paddingRight: roomFor(unit), ...style }}
        className={classNames(
          fieldInputStyle,
          'col-start-1 row-start-1',
          icon && 'pl-[calc(1.25rem+26px)]',
          action && 'pr-[calc(clamp(44px,2.75rem,56px)+6px)]',
          inputClassName,
        )}
      />
      {unit && (
        <InsideField
          className={classNames(
            'mr-3.5 justify-self-end text-small',
            isForeignCurrency(unit) ? 'text-ink' : 'text-ink-muted',
          )}
        >
          <MoneyText>{unit}</MoneyText>
        </InsideField>
      )}
      {action && (
        <div className="col-start-1 row-start-1 mr-0.5 self-center justify-self-end text-ink-faint">
          {action}
        </div>
      )}
      {maxLength !== undefined && hasCounter && (
        <TextLimitHint value={String(input.value ?? '')} maxLength={maxLength} />
      )}
    </FieldFrame>
  );
}

export interface TextAreaFieldProps extends TextParts, Omit<ComponentProps<'textarea'>, 'maxLength'> {}

export function TextAreaField({
  label,
  labelAt,
  note,
  error: ownError,
  maxLength,
  hasCounter = true,
  onText,
  className,
  ...area
}: TextAreaFieldProps) {
  const ownId = useId();
  const id = area.id ?? ownId;
  const { error, onInvalid } = useFieldProblem(area.value, ownError);
  return (
    <FieldFrame id={id} label={label} labelAt={labelAt} note={note} error={error} className={className}>
      <textarea
        rows={2}
        {...area}
        id={id}
        maxLength={maxLength}
        onInvalid={onInvalid}
        onChange={textHandler(area.onChange, onText, maxLength)}
        aria-invalid={error ? true : area['aria-invalid']}
        aria-describedby={describedBy(id, area['aria-describedby'])}
        className={classNames(fieldInputStyle, 'resize-none py-3')}
      />
      {maxLength !== undefined && hasCounter && (
        <TextLimitHint value={String(area.value ?? '')} maxLength={maxLength} />
      )}
    </FieldFrame>
  );
}

/** The browser lets the words that a phone's keyboard is still putting together run over the limit. */
function textHandler<Element extends HTMLInputElement | HTMLTextAreaElement>(
  onChange: ((event: ChangeEvent<Element>) => void) | undefined,
  onText: ((text: string) => void) | undefined,
  maxLength = Number.POSITIVE_INFINITY,
) {
  if (!onChange && !onText) return undefined;
  return (event: ChangeEvent<Element>) => {
    onChange?.(event);
    onText?.(truncateText(event.target.value, maxLength));
  };
}

/** A wheel that scrolls the form would count the typed number up and down, but leaves alone what can't be changed. */
function scrollPast({ currentTarget: field }: WheelEvent<HTMLInputElement>) {
  field.readOnly = true;
  setTimeout(() => {
    field.readOnly = false;
  });
}

/** What is typed keeps clear of the words beside it: half a rem for each of their letters. */
function roomFor(words: string | undefined): string | undefined {
  return words && `calc(${Math.max(words.length, 3) * 0.5}rem + 26px)`;
}
