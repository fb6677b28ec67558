import { control, radius, space, type } from '@/theme/scale';
import { themedStyles } from '@/theme/themedStyles';

/** The box that text fields, selects and date fields share. */
export const fieldBox = themedStyles((colors) => ({
  box: {
    minHeight: control.normal,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    paddingHorizontal: space.m,
    paddingVertical: space.xs,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surfaceMuted,
  },
  ringed: { outlineWidth: 1, outlineStyle: 'solid', outlineColor: colors.borderStrong },
  focused: { borderColor: colors.brand500, backgroundColor: colors.surface },
  failed: { borderColor: colors.dangerText },
  disabled: { opacity: 0.55 },
  /** A value that can't be changed is still there to be read, so it only loses its fill. */
  readOnly: { backgroundColor: 'transparent' },
  body: { flex: 1, minHeight: 24, justifyContent: 'center' },
  /** The placeholder as a small caption, once the field has a value. */
  caption: { ...type.caption, color: colors.textMuted },
  value: { ...type.text, color: colors.text },
  /** In a narrow box it wraps, and two lines still fit the box's height. */
  placeholder: { ...type.text, lineHeight: 19, color: colors.textMuted },
  label: { ...type.second, fontWeight: '600', color: colors.textSecondary, marginBottom: space.xs },
  error: { ...type.caption, color: colors.dangerText, marginTop: space.xs },
}));
