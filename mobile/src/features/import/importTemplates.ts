import {
  commitImportCounterparties,
  commitImportCrmContacts,
  commitImportInventory,
  commitImportMoney,
  type ImportTemplateVersion,
} from '@/api/importApi';
import type { Entity } from '@/data/keyFamilies';

type ImportTemplate = {
  label: string;
  commit: (sessionId: string) => Promise<unknown>;
  commitTitle: string;
  retryTitle: string;
  successText: string;
  /** What a commit or a rollback may change in other modules. */
  refetches: readonly Entity[];
};

export const IMPORT_TEMPLATES: Record<ImportTemplateVersion, ImportTemplate> = {
  counterparties_v1: {
    label: 'Контрагенты',
    commit: commitImportCounterparties,
    commitTitle: 'Провести контрагентов',
    retryTitle: 'Повторить проведение контрагентов',
    successText: 'Контрагенты импортированы',
    refetches: ['counterparty'],
  },
  inventory_v1: {
    label: 'Товары и остатки',
    commit: commitImportInventory,
    commitTitle: 'Провести товары и остатки',
    retryTitle: 'Повторить проведение товаров и остатков',
    successText: 'Товары и остатки импортированы',
    refetches: ['product', 'productGroup', 'warehouse', 'balance'],
  },
  crm_v1: {
    label: 'CRM контакты',
    commit: commitImportCrmContacts,
    commitTitle: 'Провести CRM-контакты',
    retryTitle: 'Повторить проведение CRM-контактов',
    successText: 'CRM контакты импортированы',
    refetches: ['contact'],
  },
  money_v1: {
    label: 'Денежные операции',
    commit: commitImportMoney,
    commitTitle: 'Провести денежные операции',
    retryTitle: 'Повторить проведение денежных операций',
    successText: 'Денежные операции импортированы',
    refetches: ['operation', 'account', 'article', 'counterparty'],
  },
};

export const IMPORT_TEMPLATE_OPTIONS = Object.entries(IMPORT_TEMPLATES).map(([id, { label }]) => ({
  id,
  label,
}));
