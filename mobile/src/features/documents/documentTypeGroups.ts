export const HR_DOC_TYPES_WITH_EMPLOYEE: ReadonlySet<string> = new Set([
  'hr',
  'job_instruction',
  'employment_contract',
  'job_description',
]);

export const CONTRACT_DOC_TYPES: ReadonlySet<string> = new Set(['contract', 'supply', 'service']);

export const hrNeedsEmployee = (isHrMode: boolean, type: string) =>
  isHrMode && HR_DOC_TYPES_WITH_EMPLOYEE.has(type);
