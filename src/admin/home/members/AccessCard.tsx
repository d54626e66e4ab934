import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { ApiReply } from '../../../core/api/apiBinding';
import { accessApi } from '../../../core/api/endpoints/accessApi';
import { useWrite } from '../../../core/api/useWrite';
import { ACCESS_LEVEL, type AccessLevel, isAccessLevel } from '../../../core/model/access';
import { isPlainRecord, sameID } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import { row, textStart } from '../../../i18n/direction';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { font, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { AppErrorMessage } from '../../../ui/form/AppErrorMessage';
import { AppText } from '../../../ui/text/AppText';
import type { ZoneAccess } from './memberRecords';

/** The levels in the order of the screen: each allows what the one before it does, and more. */
const LEVELS: readonly { level: AccessLevel; label: PlainTextKey; description: PlainTextKey }[] = [
  { level: ACCESS_LEVEL.BLOCK, label: 'access.lock', description: 'access.lockDescription' },
  { level: ACCESS_LEVEL.VIEW, label: 'access.view', description: 'access.viewDescription' },
  { level: ACCESS_LEVEL.USE, label: 'access.use', description: 'access.useDescription' },
  { level: ACCESS_LEVEL.EDIT, label: 'access.edit', description: 'access.editDescription' },
];

interface Props {
  memberPK: ResourceId;
  access: ZoneAccess;
  disabled: boolean;
  /** Holds everything else back meanwhile. */
  whileChanging: (change: () => Promise<ApiReply>) => Promise<ApiReply>;
}

/** What a member may do in one room. The choice moves when the service has taken it. */
export function AccessCard({ memberPK, access, disabled, whileChanging }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { level, change, isChanging, error } = useAccessLevel(memberPK, access, whileChanging);
  const description = LEVELS.find((row) => row.level === level)?.description;
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <AppText style={styles.name}>{access.zone.name}</AppText>
        {isChanging ? (
          <ActivityIndicator
            size="small"
            color={theme.accent}
            accessibilityLabel={i18n.t('access.saving')}
          />
        ) : null}
      </View>
      <AppSegmented
        wrapLabels
        accessibilityLabel={i18n.t('access.zoneLabel', { name: access.zone.name })}
        value={level}
        disabled={disabled || isChanging}
        onChange={(next) => void change(next)}
        options={LEVELS.map((row) => ({ value: row.level, label: i18n.t(row.label) }))}
      />
      <AppText aria-live="polite" style={styles.description}>
        {isChanging ? i18n.t('access.saving') : description ? i18n.t(description) : null}
      </AppText>
      <AppErrorMessage error={error} visible={error !== null} />
    </View>
  );
}

function useAccessLevel(
  memberPK: ResourceId,
  access: ZoneAccess,
  whileChanging: Props['whileChanging'],
) {
  const { request, loading, errorMessage } = useWrite(accessApi.updateAccess, {
    action: i18n.t('access.zoneLabel', { name: access.zone.name }),
  });
  const [isUnreadable, setUnreadable] = useState(false);
  const [wanted, setWanted] = useState<AccessLevel>();
  // What the service took holds until the list is read again.
  const [taken, setTaken] = useState<{ instead: ZoneAccess; level: AccessLevel } | null>(null);
  const level = taken?.instead === access ? taken.level : access.level;

  async function change(next: AccessLevel) {
    if (next === level) return;
    setUnreadable(false);
    setWanted(next);
    const reply = await whileChanging(() => request(memberPK, access.pk, { level: next }));
    if (!reply.ok) return;
    const { data } = reply;
    if (isPlainRecord(data) && sameID(data['pk'], access.pk) && isAccessLevel(data['level'])) {
      setTaken({ instead: access, level: data['level'] });
    } else {
      setUnreadable(true);
    }
  }
  // The change may have been made though its reply was lost: then there is nothing to say.
  const failure = level === wanted ? null : errorMessage;
  const error = isUnreadable ? i18n.t('requestState.invalidMessage') : failure;
  return { level, change, isChanging: loading, error };
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: { padding: 14, gap: space.small },
    head: { flexDirection: row(), alignItems: 'center', gap: space.small },
    name: { flex: 1, fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    description: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
