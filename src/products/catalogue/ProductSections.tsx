import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { elevation, radius, space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';
import { AppIframe } from './AppIframe';
import type { ProductDetailRecord } from './catalogueRecords';
import type { SectionKey } from './sectionScroll';

type Product = { product: ProductDetailRecord };

export const SECTION_LABELS: Readonly<Record<SectionKey, PlainTextKey>> = {
  description: 'products.descriptions',
  tutorial: 'products.tutorials',
};

/** What the catalogue says of a product: nothing stands for a part of which it says nothing. */
export function sectionsOf(product: ProductDetailRecord): SectionKey[] {
  const keys = ['description', 'tutorial'] as const;
  return keys.filter((key) =>
    [
      product[`${key}_text_1`],
      product[`${key}_text_2`],
      product[`${key}_video_1`],
      product[`${key}_video_2`],
    ].some(Boolean),
  );
}

export function DescriptionCard({ product }: Product) {
  const styles = useThemedStyles(makeStyles);
  const texts = [product.description_text_1, product.description_text_2].filter(Boolean);
  const videos = [product.description_video_1, product.description_video_2].filter(Boolean);
  return (
    <View style={styles.card}>
      {texts.map((text, index) => (
        <View key={index} style={styles.point}>
          <View style={styles.dot} />
          <AppText style={styles.text}>{text}</AppText>
        </View>
      ))}
      {texts.length > 0 && videos.length > 0 ? <View style={styles.divider} /> : null}
      {videos.map((src, index) => (
        <Video key={index} src={src} section="description" />
      ))}
    </View>
  );
}

export function TutorialCard({ product }: Product) {
  const styles = useThemedStyles(makeStyles);
  const paragraph = (text: string) => (text ? <AppText style={styles.text}>{text}</AppText> : null);
  const video = (src: string) => (src ? <Video src={src} section="tutorial" /> : null);
  return (
    <View style={styles.card}>
      {paragraph(product.tutorial_text_1)}
      {video(product.tutorial_video_1)}
      {paragraph(product.tutorial_text_2)}
      {video(product.tutorial_video_2)}
    </View>
  );
}

function Video({ src, section }: { src: string; section: SectionKey }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.video}>
      <AppIframe src={src} title={i18n.t(SECTION_LABELS[section])} />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      padding: space.large,
      borderRadius: radius.large,
      gap: space.medium,
      backgroundColor: theme.surface,
    },
    point: { flexDirection: row(), gap: space.medium },
    dot: {
      width: 6,
      height: 6,
      marginTop: 10,
      borderRadius: 3,
      backgroundColor: theme.accent,
    },
    text: { flexShrink: 1, fontSize: 14, lineHeight: 26 },
    divider: { height: 1, backgroundColor: theme.divider },
    video: {
      width: '100%',
      aspectRatio: 16 / 9,
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: '#000',
    },
  });
