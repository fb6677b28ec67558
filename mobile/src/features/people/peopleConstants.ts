export const PEOPLE_DOCS_PAGE_SIZE = 200;

export const HR_DOC_TYPES = [
  'hr',
  'hr_misc',
  'hr_contract',
  'employment_contract',
  'employment_order',
  'job_instruction',
  'hire_order',
  'dismiss_order',
  'job_description',
  'internal_rules',
  'rules',
  'instructions',
  'regulations',
  'hr_orders',
];
