export const profileKeys = {
  card: ['myProfile'],
  instruction: ['myInstructionCompliance'],
  timeLogs: ['myTimeLogs'],
  timesheet: ['myTimesheetSummary'],
  projects: ['projects', 'myList'],
  documents: ['peopleDocuments', 'profile'],
  acknowledgements: ['myAcks'],
  appeals: ['myAppeals'],
  evaluation: ['myEvaluationSummary'],
  payroll: ['myPayrollSummary'],
  targets: ['targets'],
  facts: ['myTargetFacts'],
};
