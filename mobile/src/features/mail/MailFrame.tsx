import { View } from 'react-native';
import { WebFrame } from '@/platform/WebFrame';
import { radius } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { mailHtmlDocumentForWebView } from './mailHtml';

type MailFrameProps = { html: string; label: string; height: number };

/** The only place where the HTML of an e-mail is shown. */
export function MailFrame({ html, label, height }: MailFrameProps) {
  const { colors } = useAppTheme();
  return (
    <View style={[stylesOf(colors).frame, { height }]}>
      <WebFrame html={mailHtmlDocumentForWebView(html)} label={label} />
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  frame: {
    overflow: 'hidden',
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
    // White in both themes: e-mails bring their own dark text.
    backgroundColor: '#ffffff',
  },
}));
