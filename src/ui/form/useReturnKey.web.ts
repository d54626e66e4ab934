import { useFormContext } from './formContext';
import type { useReturnKey as OnPhone } from './useReturnKey';

/** In a browser the Enter key sends the form. */
export const useReturnKey: typeof OnPhone = () => {
  const { submit } = useFormContext();
  return { onSubmitEditing: submit, blurOnSubmit: false };
};
