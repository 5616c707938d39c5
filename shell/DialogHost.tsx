import { useEffect, useRef } from 'react';
import { Pressable, ScrollView, View, type AlertButton } from 'react-native';
import { DialogLayer } from '@/shell/DialogLayer';
import { answerDialog, dismissDialog, useOpenDialog, type Dialog } from '@/shell/openDialogs';
import { ON_BRAND } from '@/shell/palettes';
import { useAppTheme } from '@/shell/theme';
import { Text } from '@/ui/Text';
import { radius, space, TOUCH_SIZE } from '@/ui/layout';

/** Draws the dialogs that the platform itself can't. Mounted once, at the root. */
export function DialogHost() {
  const dialog = useOpenDialog();
  if (!dialog) return null;
  return (
    <DialogLayer
      key={dialog.id}
      title={dialog.title}
      message={dialog.message}
      onDismiss={() => dismissDialog(dialog)}
    >
      <DialogCard dialog={dialog} />
    </DialogLayer>
  );
}

function DialogCard({ dialog }: { dialog: Dialog }) {
  const { colors } = useAppTheme();
  const { title, message, buttons } = dialog;
  const isList = buttons.length > 2;
  // The Enter key must not delete anything by itself.
  const preferred = buttons.findLast((button) => button.style !== 'cancel' && button.style !== 'destructive');
  return (
    <View
      style={{
        width: '100%',
        maxWidth: 400,
        maxHeight: '100%',
        borderRadius: radius.xl,
        borderWidth: 1,
        borderColor: colors.border,
        backgroundColor: colors.card,
      }}
    >
      <ScrollView style={{ flexGrow: 0 }} contentContainerStyle={{ padding: space.xl, gap: space.sm }}>
        <Text kind="heading" accessibilityRole="header">
          {title}
        </Text>
        {message ? <Text style={{ color: colors.muted }}>{message}</Text> : null}
        <View
          style={{
            flexDirection: isList ? 'column' : 'row',
            justifyContent: 'flex-end',
            marginTop: space.lg,
            gap: space.sm,
          }}
        >
          {buttons.map((button, index) => (
            <DialogButton
              key={index}
              button={button}
              isFocused={button === (preferred ?? buttons[0])}
              isFilled={!isList && button.style !== 'cancel'}
              onPress={() => answerDialog(dialog, button)}
            />
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

interface DialogButtonProps {
  button: AlertButton;
  isFocused: boolean;
  isFilled: boolean;
  onPress: () => void;
}

function DialogButton({ button, isFocused, isFilled, onPress }: DialogButtonProps) {
  const { colors } = useAppTheme();
  const ref = useRef<View>(null);
  useEffect(() => {
    if (isFocused) ref.current?.focus();
  }, [isFocused]);

  const isDestructive = button.style === 'destructive';
  const fill = isDestructive ? colors.dangerSoft : colors.brand;
  const textColor = isDestructive ? colors.danger : isFilled ? ON_BRAND : colors.text;
  return (
    <Pressable
      ref={ref}
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => ({
        minHeight: TOUCH_SIZE,
        minWidth: 88,
        paddingHorizontal: space.lg,
        paddingVertical: space.sm,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: radius.md,
        backgroundColor: isFilled ? fill : colors.surface,
        opacity: pressed ? 0.8 : 1,
      })}
    >
      <Text kind="label" style={{ fontWeight: '600', color: textColor, textAlign: 'center' }}>
        {button.text}
      </Text>
    </Pressable>
  );
}
