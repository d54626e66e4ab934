import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { columnWidth, space } from '../../theme/measures';
import { PageColumn } from '../../ui/surface/PageColumn';

interface Props {
  children: ReactNode;
  /** The button that leads on: it stays in view. */
  footer: ReactNode;
}

/** One step of the set-up. */
export function SetupPage({ children, footer }: Props) {
  const { bottom } = useSafeAreaInsets();
  return (
    <>
      <PageColumn contentContainerStyle={styles.content}>{children}</PageColumn>
      {footer ? (
        <View style={[styles.footer, { paddingBottom: bottom + space.small }]}>{footer}</View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingTop: space.large, paddingBottom: space.large },
  footer: {
    width: '100%',
    maxWidth: columnWidth + 2 * space.screen,
    alignSelf: 'center',
    paddingHorizontal: space.screen,
  },
});
