import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createSingleFlight } from '../../../core/shapes/queue';
import { select } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import type { PickedFile } from '../../../platform/filePart';
import { choosePhoto, requestPhotoAccess } from '../../../platform/imagePicker';
import { touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../buttons/AppPressable';
import { showAlert } from '../../dialogs/alerts';
import { AppIcon } from '../../text/AppIcon';
import { AppImage } from '../../text/AppImage';
import { pickPhoto } from './photoPick';

export interface AppCircleImagePickerInputProps {
  /** The address of the stored picture, or the one just picked. */
  value?: string | PickedFile | null;
  /** Diameter. */
  size: number;
  onChange: (file: PickedFile) => void;
  onCancel?: () => void;
  disabled?: boolean;
  accessibilityLabel?: string;
}

export function AppCircleImagePickerInput({
  value,
  size,
  onChange,
  onCancel,
  disabled = false,
  accessibilityLabel = i18n.t('account.profileEdit'),
}: AppCircleImagePickerInputProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { busy, pick } = usePhotoPick({ onChange, onCancel, disabled });
  const address = typeof value === 'string' ? value : value?.uri;
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View style={[styles.block, { width: size, height: size }]}>
      <View style={[styles.frame, circle]}>
        {address ? (
          <AppImage key={address} source={{ uri: address }} style={styles.picture} />
        ) : (
          <View style={styles.empty}>
            <AppIcon name="image" size={size / 3} color={theme.accent} />
          </View>
        )}
      </View>
      {disabled ? null : (
        <AppPressable
          accessibilityLabel={accessibilityLabel}
          busy={busy}
          onPress={pick}
          style={styles.edit}
        >
          <AppIcon name="edit" size={18} color={theme.onAccent} />
        </AppPressable>
      )}
    </View>
  );
}

const library = { requestAccess: requestPhotoAccess, choose: choosePhoto };

function usePhotoPick({
  onChange,
  onCancel,
  disabled,
}: Pick<AppCircleImagePickerInputProps, 'onChange' | 'onCancel' | 'disabled'>) {
  const [busy, setBusy] = useState(false);
  const [flight] = useState(() => createSingleFlight<void>());
  const wanted = useRef(false);
  useEffect(() => {
    wanted.current = !disabled;
    return () => {
      wanted.current = false;
    };
  }, [disabled]);

  async function run() {
    setBusy(true);
    const result = await pickPhoto(library, () => wanted.current);
    setBusy(false);
    if (result.outcome === 'picked') onChange(result.file);
    if (result.outcome === 'cancelled') onCancel?.();
    if (result.outcome === 'refused') showAlert(i18n.t('permission.galleryAccessFailed'));
    if (result.outcome === 'failed') showAlert(i18n.t('error.badRequest'));
  }

  return { busy, pick: () => void flight.run(run) };
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    block: { marginVertical: 10, alignItems: 'center', justifyContent: 'center' },
    frame: {
      overflow: 'hidden',
      borderWidth: 2,
      borderColor: theme.border,
      backgroundColor: theme.surface,
    },
    picture: { width: '100%', height: '100%' },
    empty: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.divider,
    },
    edit: {
      position: 'absolute',
      bottom: -4,
      ...select({ left: -4 }, { right: -4 }),
      width: touchSize,
      height: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 3,
      borderRadius: touchSize / 2,
      borderColor: theme.surface,
      backgroundColor: theme.accent,
    },
  });
