import { View } from 'react-native';
import type { PickedFile } from '../../platform/filePart';
import {
  AppCircleImagePickerInput,
  type AppCircleImagePickerInputProps,
} from './inputs/AppCircleImagePickerInput';
import { FieldMessage } from './FieldMessage';
import { useFormField } from './formContext';

interface Props extends Omit<AppCircleImagePickerInputProps, 'value' | 'onChange'> {
  name: string;
}

export function AppCircleImagePickerField({ name, ...rest }: Props) {
  const { value, setValue, error, showError } = useFormField(name);
  return (
    <View style={{ alignItems: 'center' }}>
      <AppCircleImagePickerInput value={pictureOf(value)} onChange={setValue} {...rest} />
      <FieldMessage error={error} visible={showError} />
    </View>
  );
}

const isPickedFile = (value: unknown): value is PickedFile =>
  typeof value === 'object' && value !== null && 'uri' in value;

const pictureOf = (value: unknown) =>
  typeof value === 'string' || isPickedFile(value) ? value : null;
