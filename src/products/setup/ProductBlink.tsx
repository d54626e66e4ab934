import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { CataloguePicture } from '../catalogue/CataloguePicture';
import type { ProductDetailRecord } from '../catalogue/catalogueRecords';
import { SetupPage } from './SetupPage';

interface Props {
  productDetail: ProductDetailRecord;
  /** What people should know before they begin. */
  notice?: string | null;
  nextStep: () => void;
}

/** Shows how the hand brings the device into its set-up mode. */
export function ProductBlink({ productDetail, notice, nextStep }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { registration_file_1, registration_text_1, registration_text_2 } = productDetail;
  return (
    <SetupPage
      footer={<AppButton title={i18n.t('products.blinkingAndAccept')} onPress={nextStep} />}
    >
      <CataloguePicture uri={registration_file_1} size="100%" style={[styles.card, styles.media]} />
      <View style={[styles.card, styles.guide]}>
        <AppIcon
          name="lightbulb-on-outline"
          type="MaterialCommunityIcons"
          size={24}
          color={theme.accent}
        />
        <View style={styles.texts}>
          {registration_text_1 ? <AppText>{registration_text_1}</AppText> : null}
          {registration_text_2 ? (
            <AppText style={styles.secondary}>{registration_text_2}</AppText>
          ) : null}
        </View>
      </View>
      {notice ? <AppText style={styles.secondary}>{notice}</AppText> : null}
    </SetupPage>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: { borderRadius: radius.large, backgroundColor: theme.surface, overflow: 'hidden' },
    media: { height: 220 },
    guide: { flexDirection: row(), gap: space.medium, padding: space.large },
    texts: { flex: 1, gap: space.small },
    secondary: { fontSize: textSize.note, lineHeight: 22, color: theme.textSecondary },
  });
