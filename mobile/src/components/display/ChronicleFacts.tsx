import { Text } from 'react-native';
import { unbrokenSums } from '@/format/unbrokenSums';
import { useAppTheme } from '@/theme/ThemeProvider';
import { AppText, type AppTextProps } from './AppText';
import { chroniclePayloadParts } from './summarizeChroniclePayload';

type ChronicleFactsProps = Omit<AppTextProps, 'children'> & { payload: object | null | undefined };

/** What an event says about itself, in one text; nothing when it has nothing to say. */
export function ChronicleFacts({ payload, ...text }: ChronicleFactsProps) {
  const { colors } = useAppTheme();
  const parts = chroniclePayloadParts(payload);
  if (parts.length === 0) return null;
  return (
    <AppText kind="second" {...text}>
      {parts.map(({ label, value }, index) => (
        <Text key={label + value}>
          <Text style={{ color: colors.textMuted }}>{`${index > 0 ? ' · ' : ''}${label}: `}</Text>
          {unbrokenSums(value)}
        </Text>
      ))}
    </AppText>
  );
}
