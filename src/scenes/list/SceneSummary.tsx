import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { row, textStart } from '../../i18n/direction';
import { countText } from '../../i18n/countText';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { datapointLosses } from '../model/datapointLosses';
import { MINUTE_MS } from '../model/moment';
import { formatRelativeFromNow, getNextSceneRun } from '../model/nextRun';
import { repeatOptionOf } from '../model/repeats';
import type { Scene, SceneMoment } from '../model/scene';

/** When the scene runs by itself, and how much it then does. */
export function SceneSummary({ scene, isOn }: { scene: Scene; isOn: boolean }) {
  const { moments, conditions, actions } = scene;
  const trigger = triggerOf(scene);
  const others = moments.length + conditions.length - 1;
  return (
    <View style={styles.summary}>
      <View style={[styles.row, { flexDirection: row() }]}>
        <Part title={i18n.t('scenes.triggersTitle')} isOn={isOn} {...trigger}>
          {others > 0 ? (
            <Detail text={i18n.t('scenes.moreTriggers', { count: localizeDigits(others) })} />
          ) : null}
        </Part>
        <Part
          title={i18n.t('scenes.actionsTitle')}
          isOn={isOn}
          icon="bolt"
          text={
            actions.length
              ? countText('scenes.actionsCount', actions.length)
              : i18n.t('scenes.noActions')
          }
        >
          {isOn && moments.length ? <NextRun moments={moments} /> : null}
        </Part>
      </View>
      <Losses scene={scene} />
    </View>
  );
}

/** Somebody changed the datapoints of a gateway: the scene does less than its card promises. */
function Losses({ scene }: { scene: Scene }) {
  const { theme } = useActiveTheme();
  const themed = useThemedStyles(makeStyles);
  const losses = useSelectedFamily((family) => datapointLosses(scene, family));
  return losses.map((loss) => (
    <View key={loss} style={[styles.line, { flexDirection: row() }]}>
      <AppIcon name="warning" size={18} color={theme.warning} />
      <AppText style={themed.loss}>{i18n.t(loss)}</AppText>
    </View>
  ));
}

function triggerOf({ moments: [first], conditions }: Scene): { icon: IconName; text: string } {
  if (first) {
    const { icon, label } = repeatOptionOf(first.repeat);
    return { icon, text: i18n.t(label) };
  }
  return conditions.length
    ? { icon: 'swap-horiz', text: i18n.t('scenes.onDeviceChange') }
    : { icon: 'touch-app', text: i18n.t('scenes.noTrigger') };
}

/** Says how long until then, so it is written anew every minute. */
function NextRun({ moments }: { moments: readonly SceneMoment[] }) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), MINUTE_MS);
    return () => clearInterval(timer);
  }, []);
  const next = getNextSceneRun(moments, now);
  return next && <Detail text={formatRelativeFromNow(next, now)} />;
}

interface PartProps {
  title: string;
  icon: IconName;
  text: string;
  /** A scene that does not run by itself steps back, and stays legible. */
  isOn: boolean;
  children: React.ReactNode;
}

function Part({ title, icon, text, isOn, children }: PartProps) {
  const { theme } = useActiveTheme();
  const themed = useThemedStyles(makeStyles);
  const large = useLargeText();
  return (
    <View style={[themed.part, large && styles.whole]}>
      <AppText style={themed.detail}>{title}</AppText>
      <View style={[styles.line, { flexDirection: row() }]}>
        <AppIcon name={icon} size={18} color={isOn ? theme.accent : theme.textSecondary} />
        <AppText style={[themed.text, !isOn && { color: theme.textSecondary }]}>{text}</AppText>
      </View>
      {children}
    </View>
  );
}

function Detail({ text }: { text: string }) {
  return <AppText style={useThemedStyles(makeStyles).detail}>{text}</AppText>;
}

const styles = StyleSheet.create({
  summary: { gap: space.small },
  row: { flexWrap: 'wrap', gap: space.small },
  whole: { minWidth: '100%' },
  line: { alignItems: 'center', gap: space.tiny },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    part: {
      flex: 1,
      padding: space.small,
      gap: space.tiny,
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    text: { flex: 1, fontSize: textSize.note, fontFamily: font.bold, textAlign: textStart() },
    detail: { fontSize: textSize.tiny, color: theme.textSecondary, textAlign: textStart() },
    loss: {
      flex: 1,
      fontSize: textSize.small,
      color: theme.warningText,
      textAlign: textStart(),
    },
  });
