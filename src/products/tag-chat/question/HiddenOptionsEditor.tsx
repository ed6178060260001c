// Takes answers that this shop never needs out of the way, for all who sell in it.
import { attributeValueLabel } from '../../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { setTagOptionHidden } from '../../../catalog/editing/product-tags';
import type { TagOptionGroup } from '../../../domain/records/app-settings';
import { Button } from '../../../ui/Button';
import { CloseIcon, PlusIcon } from '../../../ui/icons';
import { useToast } from '../../../ui/toasts';
import { useInstantMap } from '../../../ui/use-instant-map';
import { useText } from '../../../ui/use-text';
import { ChatChip } from '../talk/ChatChip';
import { ChipRow } from './QuestionBubble';

interface HiddenOptionsEditorProps {
  group: TagOptionGroup;
  options: readonly string[];
  hidden: readonly string[];
  onDone: () => void;
}

export function HiddenOptionsEditor({ group, options, hidden, onDone }: HiddenOptionsEditorProps) {
  const text = useText(translateProductAttributesText);
  const toast = useToast();
  const running = useInstantMap<true>();
  async function setHidden(value: string, isHidden: boolean) {
    running.set(value, true);
    try {
      await setTagOptionHidden({ group, value, hidden: isHidden });
    } catch {
      toast.error(text('mobileProductAttributes.error.save'));
    }
    running.set(value, null);
  }
  const chipOf = (value: string, isHidden: boolean) => {
    const label = attributeValueLabel(text, group, value);
    return (
      <ChatChip
        key={value}
        look={isHidden ? 'quiet' : 'plain'}
        disabled={running.entries.has(value)}
        aria-label={text(`mobileProductAttributes.prune.${isHidden ? 'restore' : 'hide'}`, { value: label })}
        icon={isHidden ? <PlusIcon className="size-4" /> : <CloseIcon className="size-4 text-ink-muted" />}
        onClick={() => void setHidden(value, !isHidden)}
      >
        {label}
      </ChatChip>
    );
  };
  return (
    <>
      <p className="mt-3 text-small text-ink-muted">{text('mobileProductAttributes.prune.hint')}</p>
      <ChipRow>{options.map((value) => chipOf(value, false))}</ChipRow>
      {hidden.length > 0 && (
        <>
          <h3 className="mt-4 font-medium">{text('mobileProductAttributes.prune.hidden')}</h3>
          <ChipRow>{hidden.map((value) => chipOf(value, true))}</ChipRow>
        </>
      )}
      <Button className="mt-4 w-full" onClick={onDone}>
        {text('mobileProductAttributes.action.done')}
      </Button>
    </>
  );
}
