import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { Button } from '../../../ui/Button';
import { Field } from '../../../ui/Field';
import { useText } from '../../../ui/use-text';
import type { TagChatAction } from '../rules/actions';
import { customValueMaxLength } from '../rules/answer-choices';
import type { TagAnswerGroup } from '../rules/answers';

interface CustomValueFormProps {
  group: TagAnswerGroup;
  draft: string;
  onAction: (action: TagChatAction) => void;
}

/** For a value that nobody has used before. */
export function CustomValueForm({ group, draft, onAction }: CustomValueFormProps) {
  const text = useText(translateProductAttributesText);
  const placeholder = text(
    `mobileProductAttributes.custom.${group === 'size' ? 'sizePlaceholder' : 'placeholder'}`,
  );
  return (
    <form
      className="mt-3 flex flex-wrap items-center gap-2"
      onSubmit={(event) => {
        event.preventDefault();
        onAction({ type: 'submitCustom' });
      }}
    >
      <Field
        className="min-w-0 flex-[1_1_9rem]"
        label={text('mobileProductAttributes.chip.custom')}
        labelAt="hidden"
        hasCounter={false}
        placeholder={placeholder}
        autoFocus
        autoComplete="off"
        enterKeyHint="done"
        maxLength={customValueMaxLength}
        value={draft}
        onText={(typed) => onAction({ type: 'setCustomDraft', text: typed })}
      />
      <Button type="submit" look="secondary">
        {text('mobileProductAttributes.custom.add')}
      </Button>
    </form>
  );
}
