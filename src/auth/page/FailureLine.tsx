import { useContext, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { ShowPageTop } from './AuthPage';

/** Why the last request of a form failed. Its line is kept free, so that nothing moves. */
export function FailureLine({ message }: { message: string | null }) {
  const showTop = useContext(ShowPageTop);
  useEffect(() => {
    if (message) showTop();
  }, [message, showTop]);
  return (
    <View style={styles.room}>
      <AppErrorMessage error={message} visible />
    </View>
  );
}

const styles = StyleSheet.create({
  room: { minHeight: 16, marginTop: -4 },
});
