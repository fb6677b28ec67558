import type { MobileNavTarget, ModuleRouteKey, ModuleRouteParams } from './moduleRoutes';

/** A target whose parameters are only those that have a value. */
export function navTarget(screen: ModuleRouteKey, params: ModuleRouteParams = {}): MobileNavTarget {
  const given = Object.entries(params).filter(([, value]) => Boolean(value));
  return given.length > 0 ? { screen, params: Object.fromEntries(given) } : { screen };
}

const SCREEN_BY_TYPE: Record<string, ModuleRouteKey> = {
  company: 'company',
  legal_entity: 'company',
  auth: 'company',
  user: 'company',
  ai_signal: 'advisor',
  ai: 'advisor',
  ai_message: 'advisor',
  ai_conversation: 'advisor',
  advisor_reminder: 'advisor',
  operation: 'money',
  account: 'money',
  counterparty: 'money',
  plan: 'money',
  employee_target: 'money',
  employee_target_fact: 'money',
  fiscal_receipt: 'fiscal',
  employee_profile: 'people',
  appeal: 'people',
  time_log: 'people',
  evaluation_event: 'people',
  evaluation_setting: 'people',
  document_acknowledgement: 'people',
  org_chart_edge: 'people',
  company_file: 'storage',
  training_material: 'training',
  training_section: 'training',
};

/** The screen that shows what an event is about; null when there is none. */
export function resolveChronicleMobileTarget(
  entityType: string | null | undefined,
  entityId: string | null | undefined,
  payload?: object | null,
): MobileNavTarget | null {
  const type = (entityType ?? '').toLowerCase();
  const id = entityId?.trim() ? entityId : undefined;
  const field = (name: string): string | undefined => {
    const value = (payload as Record<string, unknown> | null | undefined)?.[name];
    return typeof value === 'string' && value ? value : undefined;
  };
  const contact = field('crmContactId') ?? field('contactId');

  const screen = Object.hasOwn(SCREEN_BY_TYPE, type) ? SCREEN_BY_TYPE[type] : undefined;
  if (screen) return { screen };
  switch (type) {
    case 'task':
    case 'tasks':
      return navTarget('tasks', { highlightTaskId: id });
    case 'document':
    case 'documents':
    case 'document_template':
    case 'document_template_version':
    case 'document_version':
      return navTarget('documents', { highlightDocId: id });
    case 'crm_comm_thread':
    case 'crm_call':
    case 'comm_thread':
    case 'telephony_call':
      return navTarget(
        'crm',
        contact ? { openContactId: contact } : { openCommunicationsInbox: true },
      );
    case 'commercial_proposal':
    case 'proposal':
      return navTarget('crm', { highlightContactId: field('crmContactId') });
    case 'outbound_email':
    case 'email':
    case 'inbound_email': {
      const highlightEmailId = field('emailId') ?? id;
      const dealId = field('dealId');
      const projectId = field('projectId');
      if (contact) return navTarget('crm', { openContactId: contact, highlightEmailId });
      if (dealId) return navTarget('deals', { openDealId: dealId, highlightEmailId });
      if (projectId) return navTarget('projects', { openProjectId: projectId, highlightEmailId });
      return navTarget('documents', { counterpartyId: field('counterpartyId'), highlightEmailId });
    }
  }
  if (type === 'crm_contact' && id) return navTarget('crm', { openContactId: id });
  const taskId = field('taskId');
  if (taskId) return navTarget('tasks', { highlightTaskId: taskId });
  const documentId = field('documentId');
  return documentId ? navTarget('documents', { highlightDocId: documentId }) : null;
}
