import type { ProposalTemplateOverride } from '@/api/proposalsApi';

const FIELDS = ['headerText', 'footerText', 'name', 'phone', 'email'] as const;

/** The override as a proposal stores it: its filled fields, or null for the company's template. */
export function buildTemplateOverrideJson(
  useCompanyTemplate: boolean,
  override: ProposalTemplateOverride,
): ProposalTemplateOverride | null {
  if (useCompanyTemplate) return null;
  const filled = FIELDS.map((name) => [name, override[name]?.trim()]).filter(([, text]) => text);
  return filled.length > 0 ? Object.fromEntries(filled) : null;
}

export function overrideFromJson(value: unknown): ProposalTemplateOverride {
  if (!value || typeof value !== 'object') return {};
  const stored = value as Record<string, unknown>;
  const present = FIELDS.filter((name) => stored[name] !== undefined && stored[name] !== null);
  return Object.fromEntries(present.map((name) => [name, String(stored[name])]));
}
