export const advisorKeys = {
  dialogs: ['advisorDialogs'],
  signals: ['advisorSignals'],
  allMessages: ['advisorMessages'],
  messages: (dialogId: string | null) => ['advisorMessages', dialogId],
  allLimits: ['advisorLimits'],
  limits: (dialogId: string | null) => ['advisorLimits', dialogId],
};
