import { type ReactNode, useMemo } from 'react';
import { Platform, ScrollView, Text, type TextStyle, View } from 'react-native';
import { Renderer, useMarkdown } from 'react-native-marked';
import { openExternalLink } from '@/platform/externalLink';
import { font, radius, space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

/** An answer is outside text: its links open only safe schemes, and its images are never fetched. */
class SafeRenderer extends Renderer {
  private readonly look: ReturnType<typeof stylesOf>;

  constructor(look: ReturnType<typeof stylesOf>) {
    super();
    this.look = look;
  }

  link(children: string | ReactNode[], href: string, style?: TextStyle) {
    return (
      <Text
        key={this.getKey()}
        accessibilityRole="link"
        onPress={() => void openExternalLink(href)}
        style={style}
      >
        {children}
      </Text>
    );
  }

  image(_uri: string, alt = '') {
    return this.text(alt, this.look.text);
  }

  linkImage(href: string, _uri: string, alt = '') {
    return this.link(alt, href, this.look.link);
  }

  /** Laid out row by row with equal columns, and scrolled sideways when they would be too narrow. */
  table(header: ReactNode[][], rows: ReactNode[][][]) {
    const { look } = this;
    const rowOf = (cells: ReactNode[][], isHeader = false) => (
      <View key={this.getKey()} style={[look.row, isHeader && look.header]}>
        {cells.map((cell) => (
          <Text key={this.getKey()} style={look.cell}>
            {cell}
          </Text>
        ))}
      </View>
    );
    return (
      <ScrollView
        key={this.getKey()}
        horizontal
        persistentScrollbar
        style={look.tableFrame}
        contentContainerStyle={look.grow}
      >
        <View style={[look.grow, { width: header.length * MIN_COLUMN_WIDTH }]}>
          {rowOf(header, true)}
          {rows.map((cells) => rowOf(cells))}
        </View>
      </ScrollView>
    );
  }
}

const MIN_COLUMN_WIDTH = 124;

export function MarkdownBlocks({ text }: { text: string }) {
  const { colors, isDark } = useAppTheme();
  const styles = stylesOf(colors);
  // A new renderer would parse the text again.
  const renderer = useMemo(() => new SafeRenderer(styles), [styles]);
  const blocks = useMarkdown(text, { renderer, styles, colorScheme: isDark ? 'dark' : 'light' });
  return <View style={styles.body}>{blocks}</View>;
}

const stylesOf = themedStyles((colors) => {
  const text = { ...font, color: colors.text, fontSize: 15, lineHeight: 22 };
  const mono = { ...text, fontFamily: Platform.OS === 'ios' ? 'Menlo' : 'monospace', fontSize: 14 };
  const heading = (fontSize: number, marginBottom: number) =>
    ({
      ...text,
      fontSize,
      lineHeight: 24,
      fontWeight: '700',
      marginTop: 0,
      marginBottom,
      paddingBottom: 0,
      borderBottomWidth: 0,
    }) as const;
  return {
    // The last block's own margin would double the bubble's padding.
    body: { marginBottom: -space.s },
    text,
    paragraph: { paddingVertical: 0, marginBottom: space.s },
    li: { ...text, marginBottom: space.xs },
    strong: { ...text, fontWeight: '700' },
    em: { ...text, fontStyle: 'italic' },
    strikethrough: text,
    link: { ...text, color: colors.brand600, fontStyle: 'normal' },
    codespan: {
      ...mono,
      fontStyle: 'normal',
      fontWeight: '400',
      backgroundColor: colors.surfaceMuted,
    },
    code: {
      padding: space.s,
      marginBottom: space.s,
      borderRadius: radius.field,
      borderWidth: 1,
      borderColor: colors.border,
      backgroundColor: colors.surfaceMuted,
    },
    codeText: { ...mono, fontStyle: 'normal' },
    h1: heading(18, 8),
    h2: heading(17, 8),
    h3: heading(16, 6),
    h4: heading(15, 6),
    h5: heading(15, 6),
    h6: heading(15, 6),
    hr: { marginVertical: 10, borderBottomColor: colors.border },
    blockquote: {
      marginBottom: space.s,
      paddingLeft: space.s,
      borderLeftWidth: 3,
      borderLeftColor: colors.brand400,
      opacity: 0.85,
    },
    tableFrame: {
      flexGrow: 0,
      marginBottom: space.s,
      borderRadius: space.s,
      borderWidth: 1,
      borderColor: colors.border,
    },
    grow: { flexGrow: 1 },
    row: { flexDirection: 'row', borderTopWidth: 1, borderTopColor: colors.border },
    header: { borderTopWidth: 0, backgroundColor: colors.surfaceMuted },
    cell: { ...text, flex: 1, paddingHorizontal: space.s, paddingVertical: 6 },
  };
});
