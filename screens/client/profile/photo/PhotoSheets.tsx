import { Image, StyleSheet, View } from 'react-native';
import type { PhotoActions } from '@/screens/client/profile/photo/usePhotoActions';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { radius, space } from '@/ui/layout';
import { Backdrop } from '@/ui/sheets/Backdrop';
import { ModalLayer } from '@/ui/sheets/ModalLayer';
import { Sheet } from '@/ui/sheets/Sheet';
import { useClosing } from '@/ui/sheets/useClosing';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

const TITLE = 'Profile Photo';

export function PhotoSheets({ photo }: { photo: PhotoActions }) {
  const { isBusy } = photo;
  return (
    <>
      <Sheet
        visible={photo.sheet === 'menu'}
        title={TITLE}
        message="Choose what you want to do with your profile picture."
        maxWidth={420}
        onClose={photo.close}
      >
        <View style={styles.buttons}>
          <Button kind="secondary" icon="eye" label="View Photo" disabled={isBusy} onPress={photo.view} />
          <Button
            icon="image"
            label={photo.isPicking ? 'Opening Picker...' : 'Update Photo'}
            disabled={isBusy}
            onPress={photo.update}
          />
          <Button
            kind="danger"
            icon="trash-2"
            label="Remove Photo"
            disabled={isBusy}
            onPress={photo.remove}
          />
        </View>
      </Sheet>
      <Preview visible={photo.sheet === 'preview'} uri={photo.url} onClose={photo.close} />
    </>
  );
}

/** Not a `Sheet`, because the background of the preview is the blurred photo, not the app. */
function Preview({ uri, ...closing }: { visible: boolean; uri: string; onClose: () => void }) {
  const { colors } = useAppTheme();
  const { isShown, close } = useClosing(closing);
  return (
    <ModalLayer visible={isShown} name={TITLE} onRequestClose={close}>
      <Image aria-hidden source={{ uri }} blurRadius={20} style={StyleSheet.absoluteFill} />
      <Backdrop onPress={close} />
      <View style={styles.middle}>
        <View accessibilityViewIsModal style={[styles.card, { backgroundColor: colors.card }]}>
          <View style={styles.head}>
            <Text kind="heading" accessibilityRole="header">
              {TITLE}
            </Text>
            <IconButton icon="x" label="Close" onPress={close} />
          </View>
          <Image source={{ uri }} alt="Your profile photo" style={styles.photo} />
        </View>
      </View>
    </ModalLayer>
  );
}

const styles = StyleSheet.create({
  buttons: { gap: space.sm },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: space.lg,
    pointerEvents: 'box-none',
  },
  card: {
    width: '100%',
    maxWidth: 420,
    maxHeight: '100%',
    gap: space.sm,
    padding: space.lg,
    paddingTop: space.sm,
    borderRadius: radius.xl,
  },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginRight: -10 },
  photo: { flexShrink: 1, width: '100%', aspectRatio: 1, borderRadius: radius.lg },
});
