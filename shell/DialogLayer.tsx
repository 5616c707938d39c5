import type { ReactNode } from 'react';
import { Modal, Pressable, StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/shell/theme';
import { space } from '@/ui/layout';

export interface DialogLayerProps {
  title: string;
  message?: string;
  onDismiss: () => void;
  children: ReactNode;
}

/** Lies over everything else, open sheets included, and keeps what is below out of reach. */
export function DialogLayer({ onDismiss, children }: DialogLayerProps) {
  const { colors } = useAppTheme();
  return (
    <Modal
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onDismiss}
    >
      <View style={{ flex: 1, justifyContent: 'center', alignItems: 'center', padding: space.xl }}>
        <Pressable
          accessible={false}
          style={[StyleSheet.absoluteFill, { backgroundColor: colors.overlay }]}
          onPress={onDismiss}
        />
        {children}
      </View>
    </Modal>
  );
}
