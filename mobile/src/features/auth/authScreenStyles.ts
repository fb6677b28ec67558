import { control, radius, space, type } from '@/theme/scale';
import { themedStyles } from '@/theme/themedStyles';

/** What the signed-out screens share beyond the kit. */
export const authScreenStyles = themedStyles((colors) => ({
  hero: { alignItems: 'center', gap: space.xs, marginTop: 40, marginBottom: space.s },
  brandMark: {
    width: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: space.m,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.accentSoft,
  },
  brandMarkText: { fontSize: 20, lineHeight: 26, fontWeight: '700', color: colors.brand600 },
  displayTitle: {
    fontSize: 30,
    lineHeight: 38,
    fontWeight: '700',
    textAlign: 'center',
    color: colors.text,
  },
  heroSubtitle: { fontSize: 16, lineHeight: 22, color: colors.textSecondary, textAlign: 'center' },

  cardLead: { ...type.text, color: colors.textSecondary },

  link: { ...type.strong, color: colors.brand600 },
  pressedLink: { opacity: 0.6 },
  /** A text and its link side by side: the link brings the height that a finger needs. */
  linkRow: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: space.xs,
    marginVertical: -space.m,
  },
  linkTarget: { minHeight: control.small, justifyContent: 'center' },
  forgotRow: { alignSelf: 'flex-start', marginVertical: -space.m },
  footerText: { ...type.text, color: colors.textMuted },

  errorText: { ...type.caption, color: colors.dangerText, marginTop: space.s },

  banner: {
    flexDirection: 'row',
    gap: space.m,
    padding: space.m,
    borderRadius: radius.field,
    borderWidth: 1,
  },
  bannerIcon: { marginTop: 1 },
  bannerText: { ...type.second, flex: 1 },
  errorBanner: { borderColor: colors.dangerBorder, backgroundColor: colors.dangerBg },
  infoBanner: { borderColor: colors.border, backgroundColor: colors.accentSoft },
}));
