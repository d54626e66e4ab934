import { StyleSheet, View } from 'react-native';
import { AppErrorMessage } from './AppErrorMessage';

interface Props {
  error: string | undefined;
  visible: boolean;
  id?: string;
}

/** Keeps a line free under a field, so that an error moves nothing when it comes and goes. */
export function FieldMessage({ error, visible, id }: Props) {
  const shown = visible && Boolean(error);
  return (
    <View style={[styles.room, shown && styles.shown]}>
      <AppErrorMessage id={id} error={error} visible={visible} />
    </View>
  );
}

const styles = StyleSheet.create({
  room: { minHeight: 10, alignSelf: 'stretch' },
  // The end of the message reaches into the margin of the next field.
  shown: { marginBottom: -6 },
});
