import { AppPickerInput, type AppPickerInputProps } from './inputs/AppPickerInput';
import { FieldMessage } from './FieldMessage';
import { useFormField } from './formContext';
import { valueAt } from './inputs/pickerOptions';

interface Props<Item extends object> extends Omit<
  AppPickerInputProps<Item>,
  'data' | 'selected' | 'setSelected'
> {
  name: string;
  items: readonly Item[];
  onSelect?: (item: Item) => void;
}

/** The form keeps the whole record. */
export function AppPickerField<Item extends object>({
  name,
  items,
  onSelect,
  indexLabel,
  ...rest
}: Props<Item>) {
  const { value, setValue, error, showError } = useFormField(name);
  const key = valueAt(value, indexLabel);
  return (
    <>
      <AppPickerInput
        data={items}
        selected={items.find((item) => valueAt(item, indexLabel) === key)}
        setSelected={(item) => {
          setValue(item);
          onSelect?.(item);
        }}
        indexLabel={indexLabel}
        {...rest}
      />
      <FieldMessage error={error} visible={showError} />
    </>
  );
}
