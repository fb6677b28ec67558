import { apiPostJsonBlobWithMeta } from '@/lib/apiClient';

export const exportAdvisorConversationPdf = (conversationId: string) =>
  apiPostJsonBlobWithMeta('/ai/business-plan/export-pdf', { conversationId, source: 'advisor' });
